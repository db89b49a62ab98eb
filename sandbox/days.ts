import { format } from 'date-fns/format';
import { subDays } from 'date-fns/subDays';

/** Today, or so many days ago: `2026-12-24`, unless another form is asked for. */
export const day = (ago = 0, form = 'yyyy-MM-dd') => format(subDays(new Date(), ago), form);

/** The same for reading: `24 Dec 2026`. */
export const dayInWords = (ago?: number) => day(ago, 'dd MMM yyyy');

/** The day of a moment: `2026-12-24`. */
export const dayOf = (moment: Date) => format(moment, 'yyyy-MM-dd');

/** `2026-12-24` as `24-12-2026`, and back. */
export const turned = (day: string) => day.split('-').reverse().join('-');
