import { daysOf, shiftMonth } from './months';

it.each([
  ['2026-02', 6, 28],
  ['2024-02', 3, 29],
  ['2027-03', 0, 31],
])('daysOf(%j) returns %i blanks before the first day', (month, before, days) => {
  const dates = daysOf(month);
  expect(dates.filter((date) => !date)).toHaveLength(before);
  expect(dates[before]).toBe(`${month}-01`);
  expect(dates.at(-1)).toBe(`${month}-${days}`);
});

it('shiftMonth() changes the year after December', () => {
  expect([shiftMonth('2026-12', 1), shiftMonth('2026-01', -1)]).toEqual(['2027-01', '2025-12']);
});
