import { toMarkedDays } from './month-days';

it.each([
  ['was attended', '05-12-2026', 1, 'Attended'],
  ['was missed in an earlier month', '30-11-2026', 0, 'Not Attended'],
  ['was missed today', '05-12-2026', '0', 'Not Attended'],
  ['has no status', '04-12-2026', null, undefined],
  ['is tomorrow', '06-12-2026', 0, undefined],
  ['has no date', null, 0, undefined],
  ['is in the next year', '01-01-2027', 0, undefined],
])('toMarkedDays() marks a day as $3 when it %s', (_, dt_nm, cvrd_sts_in, mark) => {
  vi.useFakeTimers({ now: new Date('2026-12-05T00:10') });
  expect(toMarkedDays([{ day_dt: 5, dt_nm, cvrd_sts_in }])[0].mark?.label).toBe(mark);
});
