import { toMarkedDays } from './month-days';

it.each([
  ['marks an attended day as "Attended"', '05-12-2026', 1, 'Attended'],
  ['marks a missed day of an earlier month as "Not Attended"', '30-11-2026', 0, 'Not Attended'],
  ['marks today as "Not Attended" when the worker is absent', '05-12-2026', '0', 'Not Attended'],
  ['does not mark a day without a status', '04-12-2026', null, undefined],
  ['does not mark tomorrow', '06-12-2026', 0, undefined],
  ['does not mark a day without a date', null, 0, undefined],
  ['does not mark a day in the next year', '01-01-2027', 0, undefined],
])('toMarkedDays() %s', (_, dt_nm, cvrd_sts_in, mark) => {
  vi.useFakeTimers({ now: new Date('2026-12-05T00:10') });
  expect(toMarkedDays([{ day_dt: 5, dt_nm, cvrd_sts_in }])[0].mark?.label).toBe(mark);
});
