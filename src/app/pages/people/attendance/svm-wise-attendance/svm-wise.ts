import { SvmWiseRow } from '../attendance.records';

/** Returns whether the rows are secretariats, towns or districts. */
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
