import type { Ask } from '@app/providers/api-service/ask';
import type { Look } from '@app/providers/api-service/look';
import type { Listed } from '@app/providers/records/lost-replies';
import { route } from '@app/providers/api-service/route';
import type { Shared } from '@app/providers/records/shared';
import { sameId, sameValue } from '@app/providers/same';
import type { FunctionCategory } from '@app/town/handed.records';
import type { GeoCodedLocation, LocationGroup, PlaceOf } from '@app/pages/daily-work/places/places.records';

/** The states of a place, with the server's number for each. */
const CODES = { Escalated: 3, Active: 2, Inactive: 1 };

type KindId = FunctionCategory['fnce_ctgry_id'];

export type PlaceState = keyof typeof CODES;

/** Returns the route that lists all places of one kind that are in this state. */
export const placesIn = (state: PlaceState, kind: KindId) => route`wf/fncs/dtls/${kind}/${CODES[state]}`;

export const placesOf = (groups: readonly LocationGroup[]) => groups.flatMap(({ details }) => details ?? []);

/** Returns the route that lists the places of one kind in a secretariat on one day, in any state. */
export const placesOn = (day: string, kind: KindId, svm_id: number) =>
  route`wf/fncs/dtls/${kind}/${svm_id}/${day}`;

/** Reads a place's state from a list. Returns null if the place isn't listed, undefined if the list can't be read. */
async function stateIn(
  rte: string,
  look: Look,
  place: GeoCodedLocation,
): Promise<PlaceState | null | undefined> {
  const groups = await look.list<LocationGroup>(rte);
  const row = groups && placesOf(groups).find((it) => sameId(it.wflw_blck_spt_ky, place.wflw_blck_spt_ky));
  return groups && (row ? ((row.Status ?? place.Status)?.trim() as PlaceState) : null);
}

/**
 * Returns a place's current state: null if the place was deleted, undefined if that can't be found out. `near`: the
 * route of a shorter list that may contain the place. It is read first.
 */
async function stateNow(ask: Ask, look: Look, { place, kind, listed }: PlaceOf, near?: string) {
  const nearState = near && (await stateIn(near, ask.look(), place));
  if (nearState) return nearState;
  const lists = (['Active', 'Escalated', 'Inactive'] as const).map((state) => placesIn(state, kind));
  // Each state has its own list, and a colleague may have changed the state. So look for the place in all lists.
  for (const rte of new Set([listed ?? lists[0], ...lists])) {
    const state = await stateIn(rte, look, place);
    if (state !== null) return state;
  }
  return null;
}

/**
 * Tells `Records` how to read a place's latest state before the user escalates or closes the work there. If the work is
 * already closed, nothing is sent. `seen`: the state on the screen. `near`: route of a shorter list to look in first.
 */
export const workAt = (
  ask: Ask,
  openedWith: () => PlaceOf,
  seen: () => PlaceState,
  near: () => string | undefined = () => undefined,
): Shared<PlaceState> => ({
  seen,
  read: (look) => stateNow(ask, look, openedWith(), near()),
  whyNot: (state) =>
    state === 'Inactive' ? 'This work is already closed. Nothing was sent this time.' : undefined,
  values: (state) => ({ state }),
  // If a colleague has also escalated the work, the app asks the user: it can't know whether to the same level.
  together: [['state', 'level']],
  words: (_, { state }) => (state === 'Escalated' ? 'It is already escalated.' : ''),
});

/** The list where a new place appears. If the reply is lost, the app looks there to find out whether it was saved. */
export const newPlaceOf = (kind: KindId): Listed<GeoCodedLocation, LocationGroup[]> => ({
  rte: placesIn('Active', kind),
  rows: placesOf,
  idOf: (place) => place.wflw_blck_spt_ky,
  nameOf: ({ fnce_nm, crtd_dt }) => [fnce_nm, crtd_dt].filter(Boolean).join(', '),
  isLike: ({ fnce_nm }, { body }) => sameValue(fnce_nm, body.fnce_nm),
});
