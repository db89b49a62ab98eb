/** How days and times are written, by what for. The framework's own pipe would add 6 kB to the first load. */
const FORMS = {
  day: 'd/M/yyyy',
  dayOfReport: 'dd/MM/yyyy',
  dayOfFigures: 'dd MMM yyyy',
  dayInDashes: 'dd-MM-yyyy',
  dayOfStage: 'dd-MMM yyyy',
  dayInText: 'MMM d, yyyy',
  month: 'MMMM yyyy',
  server: 'yyyy-MM-dd',
  /** In the order of time, as texts too. */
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

export type DayForm = keyof typeof FORMS;

export const MONTHS =
  'January February March April May June July August September October November December'.split(' ');

const two = (figure: string | number) => String(figure).padStart(2, '0');

/** On the phone's own calendar and clock. There is no 31 February, though the browser makes 3 March of it. */
function timeOf(text: string): Date | undefined {
  const day = new Date(`${text.slice(0, 10)}T00:00`);
  if (!/^\d{4}-\d\d-\d\d([T ]|$)/.test(text) || day.getDate() !== Number(text.slice(8, 10))) return undefined;
  return text.length > 10 ? new Date(text.replace(' ', 'T')) : day;
}

/** A day or a time for reading: 5/12/2026. What is neither, like a text that the server wrote out, stays as it is. */
export function writtenDay(date: Date | string | null | undefined, form: DayForm = 'day'): string {
  const at = date instanceof Date ? date : timeOf(String(date));
  if (!at || Number.isNaN(at.getTime())) return String(date ?? '');
  const [year, month, hour] = [at.getFullYear(), at.getMonth(), at.getHours()];
  const parts: Record<string, string | number> = {
    yyyy: year,
    y: year % 100,
    MMMM: MONTHS[month],
    MMM: MONTHS[month].slice(0, 3),
    M: month + 1,
    d: at.getDate(),
    H: hour,
    h: hour % 12 || 12,
    m: at.getMinutes(),
    s: at.getSeconds(),
    a: hour < 12 ? 'AM' : 'PM',
  };
  return FORMS[form].replace(/(\w)\1*/g, (part, letter: string) => String(parts[part] ?? two(parts[letter])));
}

/** A day on the phone's own calendar as the server takes it, `YYYY-MM-DD`: today or another one, or as many days before. */
export function localDay(daysAgo = 0, from?: string): string {
  const day = from ? new Date(`${from}T00:00`) : new Date();
  day.setDate(day.getDate() - daysAgo);
  return writtenDay(day, 'server');
}

/** `24-12-2026` as `2026-12-24`, and back: the server's lists write days one way, most routes the other. */
export const turned = (day: string) => day.split('-').reverse().join('-');
