import { format } from 'date-fns/format';
import { subDays } from 'date-fns/subDays';

/** Formats the day `ago` days before today, such as `2026-12-24`. */
export const day = (ago = 0, pattern = 'yyyy-MM-dd') => format(subDays(new Date(), ago), pattern);

export const dayWithMonthName = (ago?: number) => day(ago, 'dd MMM yyyy');

export const toDay = (moment: Date) => format(moment, 'yyyy-MM-dd');

/** Turns `2026-12-24` into `24-12-2026`, and back. */
export const reverseDate = (day: string) => day.split('-').reverse().join('-');
