import { monthDays } from './month-days';

it.each([
  ['attended', '05-12-2026', 1, 'Attended'],
  ['missed in an earlier month', '30-11-2026', 0, 'Not Attended'],
  ['missed today', '05-12-2026', '0', 'Not Attended'],
  ['not marked', '04-12-2026', null, undefined],
  ['still to come', '06-12-2026', 0, undefined],
  ['not dated', null, 0, undefined],
  ['still to come, in the next year', '01-01-2027', 0, undefined],
])('marks a day that was %s', (_, dt_nm, cvrd_sts_in, mark) => {
  vi.useFakeTimers({ now: new Date('2026-12-05T00:10') });
  expect(monthDays([{ day_dt: 5, dt_nm, cvrd_sts_in }])[0].mark?.label).toBe(mark);
});
