import type { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { RecordList } from '@app/providers/records/arrival-checks';
import { route } from '@app/providers/api-service/route';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { sameId, sameValue } from '@app/providers/compare';
import type { PlaceCategory } from '@app/town/screen-params.records';
import type {
  GeoCodedLocation,
  LocationGroup,
  PlaceParams,
} from '@app/pages/daily-work/places/places.records';

/** The server's numbers for the states of a place. */
const STATE_CODES = { Escalated: 3, Active: 2, Inactive: 1 };

type PlaceCategoryId = PlaceCategory['fnce_ctgry_id'];

export type PlaceState = keyof typeof STATE_CODES;

export const placesByStateRoute = (state: PlaceState, kind: PlaceCategoryId) =>
  route`wf/fncs/dtls/${kind}/${STATE_CODES[state]}`;

export const placesOf = (groups: readonly LocationGroup[]) => groups.flatMap(({ details }) => details ?? []);

export const placesByDayRoute = (day: string, kind: PlaceCategoryId, svm_id: number) =>
  route`wf/fncs/dtls/${kind}/${svm_id}/${day}`;

/** Returns null if the place isn't in the list, undefined if the list can't be read. */
async function readStateInList(
  rte: string,
  reader: FreshReader,
  place: GeoCodedLocation,
): Promise<PlaceState | null | undefined> {
  const groups = await reader.list<LocationGroup>(rte);
  const row = groups && placesOf(groups).find((it) => sameId(it.wflw_blck_spt_ky, place.wflw_blck_spt_ky));
  return groups && (row ? ((row.Status ?? place.Status)?.trim() as PlaceState) : null);
}

async function readLatestState(
  api: Api,
  reader: FreshReader,
  { place, kind, listRoute }: PlaceParams,
  svmPlacesRoute?: string,
) {
  const stateInSvmList =
    svmPlacesRoute && (await readStateInList(svmPlacesRoute, api.createFreshReader(), place));
  if (stateInSvmList) return stateInSvmList;
  const routes = (['Active', 'Escalated', 'Inactive'] as const).map((state) =>
    placesByStateRoute(state, kind),
  );
  // Each state has its own list. Search them all: a colleague may have changed the state.
  for (const rte of new Set([listRoute ?? routes[0], ...routes])) {
    const state = await readStateInList(rte, reader, place);
    if (state !== null) return state;
  }
  return null;
}

/** How `Records` checks a place's state right before a save. */
export const createSharedPlaceState = (
  api: Api,
  openedPlace: () => PlaceParams,
  seenState: () => PlaceState,
  svmPlacesRoute: () => string | undefined = () => undefined,
): SharedRecord<PlaceState> => ({
  seenVersion: seenState,
  reread: (reader) => readLatestState(api, reader, openedPlace(), svmPlacesRoute()),
  whyReadOnly: (state) =>
    state === 'Inactive' ? 'This work is already closed. Nothing was sent this time.' : undefined,
  values: (state) => ({ state }),
  // The server never returns `level`. So if a colleague has just escalated the work, too, the app asks.
  valueGroups: [['state', 'level']],
  describe: (_, { state }) => (state === 'Escalated' ? 'It is already escalated.' : ''),
});

/** How to find a new place on the server after a lost reply. */
export const placeListOf = (kind: PlaceCategoryId): RecordList<GeoCodedLocation, LocationGroup[]> => ({
  rte: placesByStateRoute('Active', kind),
  rowsIn: placesOf,
  idOf: (place) => place.wflw_blck_spt_ky,
  nameOf: ({ fnce_nm, crtd_dt }) => [fnce_nm, crtd_dt].filter(Boolean).join(', '),
  isSimilar: ({ fnce_nm }, { body }) => sameValue(fnce_nm, body.fnce_nm),
});
