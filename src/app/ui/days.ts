import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { parseISO } from 'date-fns/parseISO';
import { subDays } from 'date-fns/subDays';

/** A day on the phone's own calendar as the server takes it, `YYYY-MM-DD`: today, or as many days ago. */
export function localDay(daysAgo = 0): string {
  return format(subDays(new Date(), daysAgo), 'yyyy-MM-dd');
}

/** A date for reading: 5/12/2026. What isn't a date, like a text that the server wrote out, stays as it is. */
export function writtenDay(date: string | null | undefined, form = 'd/M/yyyy'): string {
  if (!date) return '';
  const day = parseISO(date);
  return /^\d{4}-\d\d-\d\d/.test(date) && isValid(day) ? format(day, form) : date;
}
