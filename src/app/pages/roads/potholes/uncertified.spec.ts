import { SurveyRoad } from './potholes.records';
import { isCertifiedAgain, uncertified } from './uncertified';

it.each([
  [{ crtfy_in: 1, crtfy_ts: '03-12-2026' }, 0],
  [{ crtfy_in: '1', crtfy_ts: '03-12-2026' }, 0],
  [{ crtfy_in: 1, crtfy_ts: null }, 1],
  [{ crtfy_in: 0, crtfy_ts: '03-12-2026' }, 1],
  [{}, 1],
])('of %o %d waits for its certificate', (pothole, waiting) => {
  expect(uncertified([pothole]).length).toBe(waiting);
});

it.each<[string, (string | null)[], (string | null)[], boolean]>([
  ['without any', [null, null], [null, null], false],
  ['as before', ['03-12-2026', null], ['03-12-2026', null], false],
  ['with another day', ['03-12-2026', null], ['04-12-2026', null], true],
  ['with its first', ['03-12-2026', null], ['03-12-2026', '03-12-2026'], true],
])('a new certificate shows at roads %s', (_, before, now, isNew) => {
  const [was, is] = [before, now].map((all) =>
    all.map((crtfyts, rd_id) => ({ rd_id, crtfyts }) as SurveyRoad),
  );
  expect(isCertifiedAgain(was, is)).toBe(isNew);
});
