import { StaffCountRow } from '../attendance.records';

/** Returns whether the rows are secretariats, towns or districts. */
export function areaLevelOf([first]: readonly StaffCountRow[]): 'SECRETARIAT' | 'Ulb' | 'DISTRICT' {
  if (first?.SECRETARIAT_NAME) return 'SECRETARIAT';
  return first?.MANDAL_NAME ? 'Ulb' : 'DISTRICT';
}

export function areaNameOf({ DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME }: StaffCountRow): string {
  return [DISTRICT_NAME, MANDAL_NAME, SECRETARIAT_NAME].filter(Boolean).join(', ');
}

export function formatPercent(present: number, total: number): string {
  return `${total ? Math.round((present * 100) / total) : 0}%`;
}
