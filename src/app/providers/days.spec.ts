import type {} from '@vitest/browser-playwright';
import { cdp } from 'vitest/browser';
import { DateFormat, formatDate, localDay, reverseDate } from './days';

const setZone = (timezoneId: string) => cdp().send('Emulation.setTimezoneOverride', { timezoneId });

afterEach(() => setZone(''));

describe.each(['Asia/Kolkata', 'America/Los_Angeles'])('time zone %s', (zone) => {
  beforeEach(() => setZone(zone));

  it.each<[string | null, string, DateFormat?]>([
    ['2026-12-05', '5/12/2026'],
    ['2026-12-05T09:30:00', '5/12/2026'],
    ['5 Dec, 08:14 am', '5 Dec, 08:14 am'],
    ['2026-02-31', '2026-02-31'],
    ['12', '12'],
    [null, ''],
    ['2026-12-05', '05 Dec 2026', 'dayOfFigures'],
    ['2026-12-05 00:05:09', 'Dec 5, 2026, 12:05:09 AM', 'pothole'],
    ['2026-12-05T12:00:00', '05-12-2026 12:00 PM', 'work'],
    ['2026-12-05T23:59:59', '12/5/26, 11:59 PM', 'upload'],
    ['2026-01-05T14:03:09', 'January 05, 2026 14:03:09', 'clock'],
  ])('formatDate() formats %s as "%s"', (date, text, form) => expect(formatDate(date, form)).toBe(text));

  it('formatDate() and localDay() use the local day', () => {
    const isIndia = zone === 'Asia/Kolkata';
    expect(formatDate('2026-12-04T18:30:00.000Z', 'order')).toBe(
      isIndia ? '2026-12-05 00:00:00' : '2026-12-04 10:30:00',
    );
    vi.useFakeTimers({ now: new Date('2026-02-28T18:30:00Z'), toFake: ['Date'] });
    expect([localDay(), localDay(1)]).toEqual(
      isIndia ? ['2026-03-01', '2026-02-28'] : ['2026-02-28', '2026-02-27'],
    );
  });
});

it('reverseDate() converts 24-12-2026 to 2026-12-24 and back', () =>
  expect(['24-12-2026', '2026-12-24'].map(reverseDate)).toEqual(['2026-12-24', '24-12-2026']));
