import { addMonths } from 'date-fns/addMonths';
import { getDaysInMonth } from 'date-fns/getDaysInMonth';
import { formatDate } from '@app/providers/days';

const firstDayOf = (month: string) => new Date(`${month}-01T00:00`);

/** Adds months to a month such as `2026-12`. A negative number goes back. */
export function shiftMonth(month: string, months: number): string {
  return formatDate(addMonths(firstDayOf(month), months), 'server').slice(0, 7);
}

/** Returns a month's days for a calendar that starts on Monday. Empty texts fill the weekdays before the 1st. */
export function daysOf(month: string): string[] {
  const blanks = (firstDayOf(month).getDay() + 6) % 7;
  const dates = Array.from(
    { length: getDaysInMonth(firstDayOf(month)) },
    (_, i) => `${month}-${String(i + 1).padStart(2, '0')}`,
  );
  return [...Array<string>(blanks).fill(''), ...dates];
}
