import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Found, Look, Sent } from '@app/providers/forms/sent';
import { namesAny, sameValue } from '@app/providers/same';
import { BlackSpotDetail, SpotRow } from './black-spots.records';
import { says } from './registration';
import { listOf, spotsOf } from './spots';

/** The route of a spot as it can be corrected. */
export const detailsOf = (blck_spt_id: number) => route`blckspt/blackspot/details/${blck_spt_id}`;

/** What the server has of spots by now. Nothing is told when it can't be read. */
@Injectable({ providedIn: 'root' })
export class StoredSpots {
  private readonly ask = inject(Ask);

  /** Null when it is gone, undefined when nobody can tell. */
  async read(blck_spt_id: number): Promise<BlackSpotDetail | null | undefined> {
    const spots = await this.ask.list<BlackSpotDetail>(detailsOf(blck_spt_id), { quiet: true });
    return spots && (spots.at(0) ?? null);
  }

  lookForChange(blck_spt_id: number): Look {
    return {
      find: async ({ body }) => {
        const its = await this.read(blck_spt_id);
        return its ? says(its, body) && { data: undefined } : undefined;
      },
    };
  }

  lookForNew(svm_id: number | undefined): Look {
    return {
      // The photos tell a spot from all others.
      before: async () => undefined,
      find: (sent) => this.findNew(sent, svm_id),
    };
  }

  /** The list doesn't have the photos that a spot was recorded with. */
  private async findNew({ body, photos }: Sent, svm_id: number | undefined): Promise<Found> {
    const [rte, post] = listOf({ svm_id, rd_id: body.rd_id });
    const rows = await this.ask.list<SpotRow>(rte, { post, quiet: true });
    const alike = rows && spotsOf(rows).filter(({ lndmrk_tx }) => sameValue(lndmrk_tx, body.lnd_mrk));
    for (const { blck_spt_id } of alike ?? []) {
      const its = await this.read(blck_spt_id);
      if (its === undefined) return undefined;
      if (namesAny(its, photos)) return { data: undefined };
    }
    return alike && false;
  }
}
