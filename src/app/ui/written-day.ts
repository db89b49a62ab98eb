import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { parseISO } from 'date-fns/parseISO';

/** A date for reading: 5/12/2026. What isn't a date, like a text that the server wrote out, stays as it is. */
export function writtenDay(date: string | null | undefined, form = 'd/M/yyyy'): string {
  if (!date) return '';
  const day = parseISO(date);
  return /^\d{4}-\d\d-\d\d/.test(date) && isValid(day) ? format(day, form) : date;
}
