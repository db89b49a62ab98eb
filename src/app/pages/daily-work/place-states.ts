import type { Ask } from '@app/providers/api-service/ask';
import type { Look } from '@app/providers/api-service/look';
import type { Listed } from '@app/providers/records/lost-replies';
import { route } from '@app/providers/api-service/route';
import type { Shared } from '@app/providers/records/shared';
import { sameId, sameValue } from '@app/providers/same';
import type { FunctionCategory } from '@app/town/handed.records';
import type { GeoCodedLocation, LocationGroup, PlaceOf } from '@app/pages/daily-work/places/places.records';

/** The states of places, and the server's number for each. */
const CODES = { Escalated: 3, Active: 2, Inactive: 1 };

type KindId = FunctionCategory['fnce_ctgry_id'];

export type PlaceState = keyof typeof CODES;

/** The route that lists the places of a kind that are in a state. */
export const placesIn = (state: PlaceState, kind: KindId) => route`wf/fncs/dtls/${kind}/${CODES[state]}`;

export const placesOf = (groups: readonly LocationGroup[]) => groups.flatMap(({ details }) => details ?? []);

/** The route that lists the places of a kind in one secretariat, whatever their state, as a day's report has them. */
export const placesOn = (day: string, kind: KindId, svm_id: number) =>
  route`wf/fncs/dtls/${kind}/${svm_id}/${day}`;

/** The state that a list has a place in: null if it isn't there, undefined when nobody can tell. */
async function stateIn(
  rte: string,
  look: Look,
  place: GeoCodedLocation,
): Promise<PlaceState | null | undefined> {
  const groups = await look.list<LocationGroup>(rte);
  const its = groups && placesOf(groups).find((it) => sameId(it.wflw_blck_spt_ky, place.wflw_blck_spt_ky));
  return groups && (its ? ((its.Status ?? place.Status)?.trim() as PlaceState) : null);
}

/** The state that a place is in by now: null if it is gone. `near`: a smaller list than the one that has shown it. */
async function stateNow(ask: Ask, look: Look, { place, kind, listed }: PlaceOf, near?: string) {
  const its = near && (await stateIn(near, ask.look(), place));
  if (its) return its;
  const lists = (['Active', 'Escalated', 'Inactive'] as const).map((state) => placesIn(state, kind));
  // It may have left the list that has shown it.
  for (const rte of new Set([listed ?? lists[0], ...lists])) {
    const state = await stateIn(rte, look, place);
    if (state !== null) return state;
  }
  return null;
}

/** A place's work, for whoever escalates or closes it; `seen` is its state as the user knows it. */
export const workAt = (
  ask: Ask,
  of: () => PlaceOf,
  seen: () => PlaceState,
  near: () => string | undefined = () => undefined,
): Shared<PlaceState> => ({
  seen,
  read: (look) => stateNow(ask, look, of(), near()),
  whyNot: (state) => (state === 'Inactive' ? 'This work was closed meanwhile. Nothing was sent.' : undefined),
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
