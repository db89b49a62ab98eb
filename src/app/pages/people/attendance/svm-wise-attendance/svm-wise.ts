import { SvmWiseRow } from '../attendance.records';

/** What the rows stand for: the smallest place that the first one names. */
export function levelOf([first]: readonly SvmWiseRow[]): 'SECRETARIAT' | 'Ulb' | 'DISTRICT' {
  if (first?.SECRETARIAT_NAME) return 'SECRETARIAT';
  return first?.MANDAL_NAME ? 'Ulb' : 'DISTRICT';
}

/** The place of a row, the larger one first. */
export function nameOf({ DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME }: SvmWiseRow): string {
  return [DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME].filter(Boolean).join(', ');
}

/** How many of the staff and the volunteers are present, in whole percent. */
export function percentOf(present: number, total: number): string {
  return `${total ? Math.round((present * 100) / total) : 0}%`;
}
