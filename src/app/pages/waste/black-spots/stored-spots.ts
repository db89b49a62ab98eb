import { Injectable, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { Arrival, ArrivalCheck, SentRequest } from '@app/providers/records/sent-request';
import type { ParentRecord, SharedRecord } from '@app/providers/records/shared-record';
import { isSet, namesAny, sameId, sameValue } from '@app/providers/same';
import { describeValues } from '@app/town/record-form/shared-form';
import type { Field } from '@app/ui/fields/fields';
import { BlackSpotDetail, Spot, SpotRow, SpotToEdit, SpotsRequest } from './black-spots.records';
import { spotsOf } from './spots';

export const detailsOf = (blck_spt_id: number) => route`blckspt/blackspot/details/${blck_spt_id}`;

/** Before a spot is deleted, the user is told which of these values a colleague has changed. */
const LISTED: readonly (Field & { key: keyof Spot })[] = [
  { key: 'rd_nm', label: 'Road' },
  { key: 'blck_spt_ctgry_nm', label: 'Category' },
  { key: 'lndmrk_tx', label: 'Land mark' },
  { key: 'qc_nm', label: 'Qc Status' },
  { key: 'count', label: 'Days Monitored' },
];

/** Route of the list of black spots. Its request is a `SpotsRequest`. */
export const SPOTS = 'blckspt/blackspot/list';

/** Reads black spots again before a save, and finds saves that got no reply: see docs/sending.md. */
@Injectable({ providedIn: 'root' })
export class StoredSpots {
  private readonly api = inject(Api);

  /** Reads the spot again that the user corrects, from its record and from the list. */
  async corrected(reader: FreshReader, spot: SpotToEdit, seen?: BlackSpotDetail) {
    const [details, row] = await Promise.all([
      reader.list<BlackSpotDetail>(detailsOf(spot.blck_spt_id!), { or: seen && [seen] }),
      this.listed(reader, spot as SpotRow),
    ]);
    const now = details && (details.at(0) ?? null);
    return now && row && { ...now, blck_spt_edt_in: row.blck_spt_edt_in, blck_spt_rng: row.blck_spt_rng };
  }

  /** Returns what `Records.change()` needs to delete a spot. */
  deleted(spot: Spot): SharedRecord<Spot> {
    return {
      seenVersion: () => spot,
      read: (reader) => this.listed(reader, spot),
      whyReadOnly: ({ blck_spt_dlte_in }) =>
        isSet(blck_spt_dlte_in) ? undefined : "This black spot can't be deleted any more.",
      values: (row) => Object.fromEntries(LISTED.map(({ key }) => [key, row[key]])),
      describe: (keys, values) => describeValues({ fields: LISTED }, {}, keys, values),
    };
  }

  /** For the form of an inspection: reads the spot before a save, and looks for the photos if no reply came. */
  inspected(spot: Spot): { parent: ParentRecord<Spot>; arrivalCheck: () => ArrivalCheck } {
    const read = (reader: FreshReader) => this.listed(reader, spot);
    return {
      parent: {
        seenVersion: () => spot,
        read,
        whyReadOnly: ({ sbmt_in, hndlr_tx, dscn_tx }) => {
          if (isSet(sbmt_in)) return 'This black spot was already inspected today.';
          return hndlr_tx === 'Aprvd' ? undefined : dscn_tx || 'This black spot is not approved any more.';
        },
      },
      arrivalCheck: () => ({
        run: async ({ photos }) => {
          const reader = this.api.freshReader();
          const now = await read(reader);
          if (now === undefined || reader.isRefused) return undefined;
          return namesAny(now, photos) && { data: undefined };
        },
      }),
    };
  }

  arrivalCheckForNew(svm_id: number | undefined): ArrivalCheck {
    const rowsNow = () => this.api.freshReader().list<SpotRow>(SPOTS, { post: allOf(svm_id) });
    return {
      existingIds: async () => (await rowsNow())?.map(({ blck_spt_id }) => blck_spt_id),
      run: async (sent) => this.findNew(sent, await rowsNow()),
    };
  }

  private async findNew({ body, photos, existingIds }: SentRequest, rows?: SpotRow[]): Promise<Arrival> {
    const reader = this.api.freshReader();
    const newRows = rows?.filter(({ blck_spt_id }) => !existingIds?.includes(blck_spt_id));
    const alike = newRows && spotsOf(newRows).filter(({ lndmrk_tx }) => sameValue(lndmrk_tx, body.lnd_mrk));
    for (const { blck_spt_id } of alike ?? []) {
      const details = await reader.list(detailsOf(blck_spt_id));
      if (details === undefined) return undefined;
      if (namesAny(details, photos)) return { data: undefined };
    }
    return alike && false;
  }

  /** Reads a spot again. Returns null if no list contains it any more. */
  private async listed(reader: FreshReader, spot: SpotRow): Promise<Spot | null | undefined> {
    const { svm_id, blck_spt_id } = spot;
    for (const post of [allOf(svm_id), { ...allOf(svm_id), slctCard: 'Rejected' }]) {
      const rows = await reader.list<SpotRow>(SPOTS, { post, or: [spot] });
      if (!rows) return undefined;
      const spotRows = rows.filter((row) => sameId(row.blck_spt_id, blck_spt_id));
      if (spotRows.length) return spotsOf(spotRows)[0];
    }
    return null;
  }
}

const allOf = (svm_id: number | undefined): SpotsRequest => ({
  svm_id,
  rd_id: [],
  blck_spt_ctgry_id: [],
  slctCard: 'Total',
});
