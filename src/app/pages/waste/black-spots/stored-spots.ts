import { Injectable, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { Arrival, ArrivalCheck, SentRequest } from '@app/providers/records/sent-request';
import type { ParentRecord, SharedRecord } from '@app/providers/records/shared-record';
import { isFlagSet, mentionsAnyFile, sameId, sameValue } from '@app/providers/compare';
import { describeValues } from '@app/town/record-form/shared-form';
import type { Field } from '@app/ui/fields/fields';
import { BlackSpotDetail, Spot, SpotRow, SpotToEdit, SpotsRequest } from './black-spots.records';
import { combineRows } from './spots';

export const detailsRoute = (blck_spt_id: number) => route`blckspt/blackspot/details/${blck_spt_id}`;

/** Before a spot is deleted, the user is told which of these values a colleague has changed. */
const COMPARED_FIELDS: readonly (Field & { key: keyof Spot })[] = [
  { key: 'rd_nm', label: 'Road' },
  { key: 'blck_spt_ctgry_nm', label: 'Category' },
  { key: 'lndmrk_tx', label: 'Land mark' },
  { key: 'qc_nm', label: 'Qc Status' },
  { key: 'count', label: 'Days Monitored' },
];

/** Route of the list of black spots. Its request is a `SpotsRequest`. */
export const SPOTS_ROUTE = 'blckspt/blackspot/list';

/** Reads black spots again before a save, and finds saves that got no reply: see docs/sending.md. */
@Injectable({ providedIn: 'root' })
export class StoredSpots {
  private readonly api = inject(Api);

  /** Reads the spot again that the user corrects, from its record and from the list. */
  async rereadDetails(reader: FreshReader, spot: SpotToEdit, seen?: BlackSpotDetail) {
    const [details, row] = await Promise.all([
      reader.list<BlackSpotDetail>(detailsRoute(spot.blck_spt_id!), { fallback: seen && [seen] }),
      this.rereadSpot(reader, spot as SpotRow),
    ]);
    const latestDetails = details && (details.at(0) ?? null);
    return (
      latestDetails &&
      row && { ...latestDetails, blck_spt_edt_in: row.blck_spt_edt_in, blck_spt_rng: row.blck_spt_rng }
    );
  }

  /** Returns what `Records.change()` needs to delete a spot. */
  recordToDelete(spot: Spot): SharedRecord<Spot> {
    return {
      seenVersion: () => spot,
      reread: (reader) => this.rereadSpot(reader, spot),
      whyReadOnly: ({ blck_spt_dlte_in }) =>
        isFlagSet(blck_spt_dlte_in) ? undefined : "This black spot can't be deleted any more.",
      values: (row) => Object.fromEntries(COMPARED_FIELDS.map(({ key }) => [key, row[key]])),
      describe: (keys, values) => describeValues({ fields: COMPARED_FIELDS }, {}, keys, values),
    };
  }

  /** For the form of an inspection: reads the spot before a save, and looks for the photos if no reply came. */
  createInspectionOptions(spot: Spot): { parent: ParentRecord<Spot>; arrivalCheck: () => ArrivalCheck } {
    const read = (reader: FreshReader) => this.rereadSpot(reader, spot);
    return {
      parent: {
        seenVersion: () => spot,
        reread: read,
        whyReadOnly: ({ sbmt_in, hndlr_tx, dscn_tx }) => {
          if (isFlagSet(sbmt_in)) return 'This black spot was already inspected today.';
          return hndlr_tx === 'Aprvd' ? undefined : dscn_tx || 'This black spot is not approved any more.';
        },
      },
      arrivalCheck: () => ({
        run: async ({ photos }) => {
          const reader = this.api.createFreshReader();
          const latestSpot = await read(reader);
          if (latestSpot === undefined || reader.isRefused) return undefined;
          return mentionsAnyFile(latestSpot, photos) && { data: undefined };
        },
      }),
    };
  }

  arrivalCheckForNewSpot(svm_id: number | undefined): ArrivalCheck {
    const readRows = () =>
      this.api.createFreshReader().list<SpotRow>(SPOTS_ROUTE, { post: allSpotsRequest(svm_id) });
    return {
      existingIds: async () => (await readRows())?.map(({ blck_spt_id }) => blck_spt_id),
      run: async (sent) => this.findNewSpot(sent, await readRows()),
    };
  }

  private async findNewSpot({ body, photos, existingIds }: SentRequest, rows?: SpotRow[]): Promise<Arrival> {
    const reader = this.api.createFreshReader();
    const newRows = rows?.filter(({ blck_spt_id }) => !existingIds?.includes(blck_spt_id));
    const similarSpots =
      newRows && combineRows(newRows).filter(({ lndmrk_tx }) => sameValue(lndmrk_tx, body.lnd_mrk));
    for (const { blck_spt_id } of similarSpots ?? []) {
      const details = await reader.list(detailsRoute(blck_spt_id));
      if (details === undefined) return undefined;
      if (mentionsAnyFile(details, photos)) return { data: undefined };
    }
    return similarSpots && false;
  }

  /** Reads a spot again. Returns null if no list contains it any more. */
  private async rereadSpot(reader: FreshReader, spot: SpotRow): Promise<Spot | null | undefined> {
    const { svm_id, blck_spt_id } = spot;
    for (const post of [allSpotsRequest(svm_id), { ...allSpotsRequest(svm_id), slctCard: 'Rejected' }]) {
      const rows = await reader.list<SpotRow>(SPOTS_ROUTE, { post, fallback: [spot] });
      if (!rows) return undefined;
      const spotRows = rows.filter((row) => sameId(row.blck_spt_id, blck_spt_id));
      if (spotRows.length) return combineRows(spotRows)[0];
    }
    return null;
  }
}

const allSpotsRequest = (svm_id: number | undefined): SpotsRequest => ({
  svm_id,
  rd_id: [],
  blck_spt_ctgry_id: [],
  slctCard: 'Total',
});
