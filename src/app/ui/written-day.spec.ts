import { writtenDay } from './written-day';

it.each([
  ['2026-12-05', '5/12/2026'],
  ['2026-12-05T09:30:00', '5/12/2026'],
  ['5 Dec, 08:14 am', '5 Dec, 08:14 am'],
  ['2026-02-31', '2026-02-31'],
  ['12', '12'],
  [null, ''],
])('writes the date %s as "%s"', (date, text) => expect(writtenDay(date)).toBe(text));
