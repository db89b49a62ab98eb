import { SvmWiseRow } from '../attendance.records';

/** Returns whether the rows are secretariats, towns or districts: the smallest area that the first row names. */
export function levelOf([first]: readonly SvmWiseRow[]): 'SECRETARIAT' | 'Ulb' | 'DISTRICT' {
  if (first?.SECRETARIAT_NAME) return 'SECRETARIAT';
  return first?.MANDAL_NAME ? 'Ulb' : 'DISTRICT';
}

/** Returns the names of the areas in a row, the largest area first. */
export function nameOf({ DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME }: SvmWiseRow): string {
  return [DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME].filter(Boolean).join(', ');
}

/** Returns the percentage of people who are present, as a text without decimals. */
export function percentOf(present: number, total: number): string {
  return `${total ? Math.round((present * 100) / total) : 0}%`;
}
