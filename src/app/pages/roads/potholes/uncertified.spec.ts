import { filterUncertified } from './uncertified';

it.each([
  [{ crtfy_in: 1, crtfy_ts: '03-12-2026' }, 0],
  [{ crtfy_in: '1', crtfy_ts: '03-12-2026' }, 0],
  [{ crtfy_in: 1, crtfy_ts: null }, 1],
  [{ crtfy_in: 0, crtfy_ts: '03-12-2026' }, 1],
  [{}, 1],
])('filterUncertified() keeps potholes without a certificate or a certification date', (pothole, waiting) => {
  expect(filterUncertified([pothole]).length).toBe(waiting);
});
