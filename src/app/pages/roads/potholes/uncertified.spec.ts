import { uncertified } from './uncertified';

it.each([
  [{ crtfy_in: 1, crtfy_ts: '03-12-2026' }, 0],
  [{ crtfy_in: '1', crtfy_ts: '03-12-2026' }, 0],
  [{ crtfy_in: 1, crtfy_ts: null }, 1],
  [{ crtfy_in: 0, crtfy_ts: '03-12-2026' }, 1],
  [{}, 1],
])('of %o %d waits for its certificate', (pothole, waiting) => {
  expect(uncertified([pothole]).length).toBe(waiting);
});
