import type { Api } from '@app/providers/api-service/api';
import { FreshReader } from '@app/providers/api-service/fresh-reader';
import { PlaceState, placesByStateRoute, placesByDayRoute, createSharedPlaceState } from './place-states';

const place = { wflw_blck_spt_ky: 9, wflw_id: 7, fnce_nm: 'Well Corner', Status: 'Active' };
const REPORT = placesByDayRoute('2026-12-24', 3, 501);
const NEAR = placesByDayRoute('2026-12-25', 3, 501);
const [ACTIVE, ESCALATED] = [placesByStateRoute('Active', 3), placesByStateRoute('Escalated', 3)];

it.each<
  [
    string,
    shownBy: string,
    near: string | undefined,
    states: Record<string, string | null>,
    PlaceState | null,
  ]
>([
  ['from the list that showed the place', REPORT, undefined, { [REPORT]: ' Active ' }, 'Active'],
  [
    'from the list of escalated places when the place has moved there',
    ACTIVE,
    undefined,
    { [ESCALATED]: 'Escalated' },
    'Escalated',
  ],
  [
    'from the list of its secretariat first',
    ACTIVE,
    NEAR,
    { [NEAR]: 'Inactive', [ACTIVE]: 'Active' },
    'Inactive',
  ],
  [
    'from the list that showed the place when the list of the secretariat lacks it',
    REPORT,
    NEAR,
    { [REPORT]: 'Active' },
    'Active',
  ],
  ['from the opened record when the list has no state', ACTIVE, undefined, { [ACTIVE]: null }, 'Active'],
  ['as null when the place was deleted', ACTIVE, NEAR, {}, null],
])('createSharedPlaceState() rereads the state of a place %s', async (_, listRoute, near, states, state) => {
  const reader = () =>
    new FreshReader(async <T>(rte: string) => {
      // Some lists return ids as texts.
      const details = rte in states ? [{ ...place, wflw_blck_spt_ky: '9', Status: states[rte] }] : [];
      return { status: 200, data: [{ details }] as T };
    });
  const api = { createFreshReader: reader } as Api;
  const work = createSharedPlaceState(
    api,
    () => ({ place, kind: 3, listRoute }),
    () => 'Active',
    () => near,
  );
  expect(await work.reread(reader())).toBe(state);
});
