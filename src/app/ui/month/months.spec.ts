import { daysOf, monthAfter } from './months';

it.each([
  ['2026-02', 6, 28],
  ['2024-02', 3, 29],
  ['2027-03', 0, 31],
])('puts the days of %s below their weekdays', (month, before, days) => {
  const dates = daysOf(month);
  expect(dates.filter((date) => !date)).toHaveLength(before);
  expect(dates[before]).toBe(`${month}-01`);
  expect(dates.at(-1)).toBe(`${month}-${days}`);
});

it('leafs across the end of a year', () => {
  expect([monthAfter('2026-12', 1), monthAfter('2026-01', -1)]).toEqual(['2027-01', '2025-12']);
});
