import { SvmWiseRow } from '../attendance.records';

/** Returns the smallest kind of area that the first row names. */
export function levelOf([first]: readonly SvmWiseRow[]): 'SECRETARIAT' | 'Ulb' | 'DISTRICT' {
  if (first?.SECRETARIAT_NAME) return 'SECRETARIAT';
  return first?.MANDAL_NAME ? 'Ulb' : 'DISTRICT';
}

export function nameOf({ DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME }: SvmWiseRow): string {
  return [DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME].filter(Boolean).join(', ');
}

export function percentOf(present: number, total: number): string {
  return `${total ? Math.round((present * 100) / total) : 0}%`;
}
