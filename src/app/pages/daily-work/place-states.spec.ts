import type { Api } from '@app/providers/api-service/api';
import { FreshReader } from '@app/providers/api-service/fresh-reader';
import { PlaceState, placesIn, placesOn, workAt } from './place-states';

const place = { wflw_blck_spt_ky: 9, wflw_id: 7, fnce_nm: 'Well Corner', Status: 'Active' };
const REPORT = placesOn('2026-12-24', 3, 501);
const NEAR = placesOn('2026-12-25', 3, 501);
const [ACTIVE, ESCALATED] = [placesIn('Active', 3), placesIn('Escalated', 3)];

it.each<
  [
    string,
    shownBy: string,
    near: string | undefined,
    states: Record<string, string | null>,
    PlaceState | null,
  ]
>([
  ['in the list that has shown it', REPORT, undefined, { [REPORT]: ' Active ' }, 'Active'],
  ['in another one, which it has moved to', ACTIVE, undefined, { [ESCALATED]: 'Escalated' }, 'Escalated'],
  ['in the small one first', ACTIVE, NEAR, { [NEAR]: 'Inactive', [ACTIVE]: 'Active' }, 'Inactive'],
  ['in the one that has shown it, if not there', REPORT, NEAR, { [REPORT]: 'Active' }, 'Active'],
  ['in what was seen, where its list leaves it out', ACTIVE, undefined, { [ACTIVE]: null }, 'Active'],
  ['nowhere once it is gone', ACTIVE, NEAR, {}, null],
])('the state of a place stands %s', async (_, listed, near, states, state) => {
  const reader = () =>
    new FreshReader(async <T>(rte: string) => {
      // Some lists return ids as texts.
      const details = rte in states ? [{ ...place, wflw_blck_spt_ky: '9', Status: states[rte] }] : [];
      return { status: 200, data: [{ details }] as T };
    });
  const api = { freshReader: reader } as Api;
  const work = workAt(
    api,
    () => ({ place, kind: 3, listed }),
    () => 'Active',
    () => near,
  );
  expect(await work.read(reader())).toBe(state);
});
