import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import type { Under } from '@app/providers/forms/shared';
import { Found, Finder, Sent } from '@app/providers/forms/sent';
import type { Shared } from '@app/providers/forms/shared';
import { isSet, namesAny, sameId, sameValue } from '@app/providers/same';
import { said } from '@app/town/record-form/shared-form';
import type { Field } from '@app/ui/fields/fields';
import { BlackSpotDetail, Spot, SpotRow } from './black-spots.records';
import { spotsOf } from './spots';

/** The route of a spot as it can be corrected. */
export const detailsOf = (blck_spt_id: number) => route`blckspt/blackspot/details/${blck_spt_id}`;

/** What whoever deletes a spot knows of it. */
const KNOWN: readonly Field[] = [
  { key: 'rd_nm', label: 'Road' },
  { key: 'blck_spt_ctgry_nm', label: 'Category' },
  { key: 'lndmrk_tx', label: 'Land mark' },
  { key: 'qc_nm', label: 'Qc Status' },
  { key: 'count', label: 'Days Monitored' },
];

type SpotKey = Pick<Spot, 'blck_spt_id'> & Partial<Pick<Spot, 'svm_id'>>;

/** What the server has of spots by now. Nothing is told when it can't be read. */
@Injectable({ providedIn: 'root' })
export class StoredSpots {
  private readonly ask = inject(Ask);

  /** Null when it is gone, undefined when nobody can tell. */
  async read(blck_spt_id: number): Promise<BlackSpotDetail | null | undefined> {
    const spots = await this.ask.list<BlackSpotDetail>(detailsOf(blck_spt_id), { quiet: true });
    return spots && (spots.at(0) ?? null);
  }

  /** A spot that is to be corrected. Whether it may be, only the list tells. */
  async corrected(spot: SpotKey): Promise<BlackSpotDetail | null | undefined> {
    const [its, row] = await Promise.all([this.read(spot.blck_spt_id), this.listed(spot)]);
    return its && row && { ...its, blck_spt_edt_in: row.blck_spt_edt_in };
  }

  /** A spot that is to be deleted. */
  deleted(spot: Spot): Shared<Spot> {
    return {
      seen: () => spot,
      read: () => this.listed(spot),
      whyNot: ({ blck_spt_dlte_in }) =>
        isSet(blck_spt_dlte_in) ? undefined : 'This black spot can not be deleted any more.',
      values: (row) => Object.fromEntries(KNOWN.map(({ key }) => [key, row[key as keyof Spot]])),
      words: (keys, values) => said({ fields: KNOWN }, {}, keys, values),
    };
  }

  /** A spot that is inspected today. */
  inspected(spot: Spot): { under: Under<Spot>; finder: () => Finder } {
    const read = () => this.listed(spot);
    return {
      under: {
        seen: () => spot,
        read,
        whyNot: ({ sbmt_in, hndlr_tx, dscn_tx }) => {
          if (isSet(sbmt_in)) return 'A colleague has inspected this black spot today.';
          return hndlr_tx === 'Aprvd' ? undefined : dscn_tx || 'This black spot is not approved any more.';
        },
      },
      finder: () => ({
        find: async ({ photos }) => {
          const now = await read();
          return now === undefined ? undefined : namesAny(now, photos) && { data: undefined };
        },
      }),
    };
  }

  lookForNew(svm_id: number | undefined): Finder {
    return {
      // The photos tell a spot from all others.
      before: async () => undefined,
      find: (sent) => this.findNew(sent, svm_id),
    };
  }

  /** The list doesn't have the photos that a spot was recorded with. */
  private async findNew({ body, photos }: Sent, svm_id: number | undefined): Promise<Found> {
    const spots = await this.list(svm_id);
    const alike = spots?.filter(({ lndmrk_tx }) => sameValue(lndmrk_tx, body.lnd_mrk));
    for (const { blck_spt_id } of alike ?? []) {
      const its = await this.read(blck_spt_id);
      if (its === undefined) return undefined;
      if (namesAny(its, photos)) return { data: undefined };
    }
    return alike && false;
  }

  private async listed({ svm_id, blck_spt_id }: SpotKey) {
    const spots = await this.list(svm_id);
    return spots && (spots.find((it) => sameId(it.blck_spt_id, blck_spt_id)) ?? null);
  }

  /** All of a secretariat, whatever their road and state. */
  private async list(svm_id: number | undefined): Promise<Spot[] | undefined> {
    const post = { svm_id, rd_id: [], blck_spt_ctgry_id: [], slctCard: 'Total' };
    const rows = await this.ask.list<SpotRow>('blckspt/blackspot/list', { post, quiet: true });
    return rows && spotsOf(rows);
  }
}
