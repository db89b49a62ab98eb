/** Date formats by purpose. The framework's date pipe would add 6 kB to the first load. */
const DATE_FORMATS = {
  day: 'd/M/yyyy',
  dayOfReport: 'dd/MM/yyyy',
  dayOfFigures: 'dd MMM yyyy',
  dayInDashes: 'dd-MM-yyyy',
  dayOfStage: 'dd-MMM yyyy',
  dayInText: 'MMM d, yyyy',
  month: 'MMMM yyyy',
  server: 'yyyy-MM-dd',
  order: 'yyyy-MM-dd HH:mm:ss',
  position: 'dd-MM-yyyy HH:mm:ss',
  clock: 'MMMM dd, yyyy HH:mm:ss',
  clockInText: 'MMMM d, yyyy HH:mm:ss',
  clockInFigures: 'dd/MM/yyyy HH:mm:ss',
  work: 'dd-MM-yyyy hh:mm a',
  upload: 'M/d/yy, h:mm a',
  comment: 'MMM d, yyyy h:mm a',
  visit: 'MMM d, yyyy, h:mm a',
  pothole: 'MMM d, yyyy, h:mm:ss a',
  waterTest: 'dd/MM/yyyy HH:mm',
} as const;

export type DateFormat = keyof typeof DATE_FORMATS;

export const MONTHS =
  'January February March April May June July August September October November December'.split(' ');

const padToTwoDigits = (number: string | number) => String(number).padStart(2, '0');

/** Returns undefined for an invalid date. `Date` alone would turn 31 February into 3 March. */
function parseDate(text: string): Date | undefined {
  const day = new Date(`${text.slice(0, 10)}T00:00`);
  if (!/^\d{4}-\d\d-\d\d([T ]|$)/.test(text) || day.getDate() !== Number(text.slice(8, 10))) return undefined;
  return text.length > 10 ? new Date(text.replace(' ', 'T')) : day;
}

/** Formats a date or time. Text that is already formatted stays unchanged. */
export function formatDate(date: Date | string | null | undefined, format: DateFormat = 'day'): string {
  const time = date instanceof Date ? date : parseDate(String(date));
  if (!time || Number.isNaN(time.getTime())) return String(date ?? '');
  const [year, month, hour] = [time.getFullYear(), time.getMonth(), time.getHours()];
  const parts: Record<string, string | number> = {
    yyyy: year,
    y: year % 100,
    MMMM: MONTHS[month],
    MMM: MONTHS[month].slice(0, 3),
    M: month + 1,
    d: time.getDate(),
    H: hour,
    h: hour % 12 || 12,
    m: time.getMinutes(),
    s: time.getSeconds(),
    a: hour < 12 ? 'AM' : 'PM',
  };
  return DATE_FORMATS[format].replace(/(\w)\1*/g, (part, letter: string) =>
    String(parts[part] ?? padToTwoDigits(parts[letter])),
  );
}

/** Returns today or an earlier day, as `YYYY-MM-DD`. `startDay`: counts from this day instead of today. */
export function localDay(daysAgo = 0, startDay?: string): string {
  const day = startDay ? new Date(`${startDay}T00:00`) : new Date();
  day.setDate(day.getDate() - daysAgo);
  return formatDate(day, 'server');
}

/** Turns `24-12-2026` into `2026-12-24`, and back. The server uses both formats. */
export const reverseDate = (day: string) => day.split('-').reverse().join('-');
