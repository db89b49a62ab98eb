import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import type { Look } from '@app/providers/api-service/look';
import type { Finder, Found, Sent } from '@app/providers/records/sent';
import type { Shared, Under } from '@app/providers/records/shared';
import { isSet, namesAny, sameId, sameValue } from '@app/providers/same';
import { said } from '@app/town/record-form/shared-form';
import type { Field } from '@app/ui/fields/fields';
import { BlackSpotDetail, Spot, SpotRow, SpotToEdit, SpotsQuestion } from './black-spots.records';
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

/** The route of all lists of spots. */
export const SPOTS = 'blckspt/blackspot/list';

/** What the server has of spots by now. */
@Injectable({ providedIn: 'root' })
export class StoredSpots {
  private readonly ask = inject(Ask);

  /** A spot that is to be corrected. Whether it may be, and how far it reaches, only the lists tell. */
  async corrected(look: Look, spot: SpotToEdit, seen?: BlackSpotDetail) {
    const [details, row] = await Promise.all([
      look.list<BlackSpotDetail>(detailsOf(spot.blck_spt_id!), { or: seen && [seen] }),
      this.listed(look, spot as SpotRow, spot.shownBy),
    ]);
    const its = details && (details.at(0) ?? null);
    return its && row && { ...its, blck_spt_edt_in: row.blck_spt_edt_in, blck_spt_rng: row.blck_spt_rng };
  }

  /** A spot that is to be deleted. */
  deleted(spot: Spot, shownBy?: SpotsQuestion): Shared<Spot> {
    return {
      seen: () => spot,
      read: (look) => this.listed(look, spot, shownBy),
      whyNot: ({ blck_spt_dlte_in }) =>
        isSet(blck_spt_dlte_in) ? undefined : "This black spot can't be deleted any more.",
      values: (row) => Object.fromEntries(KNOWN.map(({ key }) => [key, row[key as keyof Spot]])),
      words: (keys, values) => said({ fields: KNOWN }, {}, keys, values),
    };
  }

  /** A spot that is inspected today. */
  inspected(spot: Spot, shownBy?: SpotsQuestion): { under: Under<Spot>; finder: () => Finder } {
    const read = (look: Look) => this.listed(look, spot, shownBy);
    return {
      under: {
        seen: () => spot,
        read,
        whyNot: ({ sbmt_in, hndlr_tx, dscn_tx }) => {
          if (isSet(sbmt_in)) return 'This black spot was already inspected today.';
          return hndlr_tx === 'Aprvd' ? undefined : dscn_tx || 'This black spot is not approved any more.';
        },
      },
      finder: () => ({
        find: async ({ photos }) => {
          const look = this.ask.look();
          const now = await read(look);
          if (now === undefined || look.isRefused) return undefined;
          return namesAny(now, photos) && { data: undefined };
        },
      }),
    };
  }

  finderForNew(svm_id: number | undefined): Finder {
    return {
      // The photos tell a spot from all others.
      idsThere: async () => undefined,
      find: (sent) => this.findNew(sent, svm_id),
    };
  }

  /** The list doesn't have the photos that a spot was recorded with. */
  private async findNew({ body, photos }: Sent, svm_id: number | undefined): Promise<Found> {
    const look = this.ask.look();
    const rows = await look.list<SpotRow>(SPOTS, { post: allOf(svm_id) });
    const alike = rows && spotsOf(rows).filter(({ lndmrk_tx }) => sameValue(lndmrk_tx, body.lnd_mrk));
    for (const { blck_spt_id } of alike ?? []) {
      const its = await look.list(detailsOf(blck_spt_id));
      if (its === undefined) return undefined;
      if (namesAny(its, photos)) return { data: undefined };
    }
    return alike && false;
  }

  /** The list that has shown it comes first; a spot that has left it may stand in another. */
  private async listed(look: Look, spot: SpotRow, shownBy?: SpotsQuestion): Promise<Spot | null | undefined> {
    const { svm_id, blck_spt_id } = spot;
    for (const post of [shownBy, allOf(svm_id), { ...allOf(svm_id), slctCard: 'Rejected' }]) {
      const rows = post && (await look.list<SpotRow>(SPOTS, { post, or: [spot] }));
      if (post && !rows) return undefined;
      const its = rows?.filter((row) => sameId(row.blck_spt_id, blck_spt_id)) ?? [];
      if (its.length) return spotsOf(its)[0];
    }
    return null;
  }
}

/** All of a secretariat, whatever their road. */
const allOf = (svm_id: number | undefined): SpotsQuestion => ({
  svm_id,
  rd_id: [],
  blck_spt_ctgry_id: [],
  slctCard: 'Total',
});
