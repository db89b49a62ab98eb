import { addMonths } from 'date-fns/addMonths';
import { getDaysInMonth } from 'date-fns/getDaysInMonth';
import { writtenDay } from '@app/providers/days';

const firstOf = (month: string) => new Date(`${month}-01T00:00`);

/** The month that comes so many months after another one, `2026-12`. */
export function monthAfter(month: string, months: number): string {
  return writtenDay(addMonths(firstOf(month), months), 'server').slice(0, 7);
}

/** The dates of a month in weeks from Monday on; the days of the month before are empty. */
export function daysOf(month: string): string[] {
  const before = (firstOf(month).getDay() + 6) % 7;
  const dates = Array.from(
    { length: getDaysInMonth(firstOf(month)) },
    (_, i) => `${month}-${String(i + 1).padStart(2, '0')}`,
  );
  return [...Array<string>(before).fill(''), ...dates];
}
