import type { Ask } from '@app/providers/api-service/ask';
import type { Listed } from '@app/providers/api-service/lost-replies';
import { route } from '@app/providers/api-service/route';
import type { Shared } from '@app/providers/forms/shared';
import { sameValue } from '@app/providers/same';
import type { FunctionCategory } from '@app/town/handed.records';
import type { GeoCodedLocation, LocationGroup, PlaceOf } from '@app/pages/daily-work/places/places.records';

/** The states of places, and the server's number for each. */
const CODES = { Escalated: 3, Active: 2, Inactive: 1 };

type KindId = FunctionCategory['fnce_ctgry_id'];

export type PlaceState = keyof typeof CODES;

/** The route that lists the places of a kind that are in a state. */
export const placesIn = (state: PlaceState, kind: KindId) => route`wf/fncs/dtls/${kind}/${CODES[state]}`;

export const placesOf = (groups: readonly LocationGroup[]) => groups.flatMap(({ details }) => details ?? []);

const isAmong = (groups: readonly LocationGroup[], { wflw_blck_spt_ky }: GeoCodedLocation) =>
  placesOf(groups).some((place) => place.wflw_blck_spt_ky === wflw_blck_spt_ky);

/** The state that a place is in by now: null if it is gone, undefined when that can't be read. */
async function stateNow(ask: Ask, { place, kind }: PlaceOf): Promise<PlaceState | null | undefined> {
  for (const state of ['Active', 'Escalated', 'Inactive'] as const) {
    const groups = await ask.list<LocationGroup>(placesIn(state, kind), { quiet: true });
    if (!groups) return undefined;
    if (isAmong(groups, place)) return state;
  }
  return null;
}

/** A place's work, for whoever escalates or closes it; `seen` is its state as the user knows it. */
export const workAt = (ask: Ask, of: () => PlaceOf, seen: () => PlaceState): Shared<PlaceState> => ({
  seen,
  read: () => stateNow(ask, of()),
  whyNot: (state) =>
    state === 'Inactive' ? 'A colleague has closed this work. Nothing was sent.' : undefined,
  values: (state) => ({ state }),
  // The server doesn't tell to whom it is escalated.
  together: [['state', 'level']],
  words: (_, { state }) => (state === 'Escalated' ? 'It is escalated already.' : ''),
});

/** Where a new place turns up. */
export const newPlaceOf = (kind: KindId): Listed<GeoCodedLocation, LocationGroup[]> => ({
  rte: placesIn('Active', kind),
  rows: placesOf,
  idOf: (place) => place.wflw_blck_spt_ky,
  nameOf: ({ fnce_nm, crtd_dt }) => [fnce_nm, crtd_dt].filter(Boolean).join(', '),
  isLike: ({ fnce_nm }, { body }) => sameValue(fnce_nm, body.fnce_nm),
});
