import { SvmEmployeeRow } from './attendance.records';

/** Groups of workers on a day. `Escalation` stands for a week off. */
export type Presence = 'Attended' | 'Not_Attended' | 'Escalation';

interface PresenceGroup {
  label: string;
  /** number of rows; a worker can have several */
  count: number;
  /** only the first row of each worker */
  rows: SvmEmployeeRow[];
}

export function presenceOf({ prsnt_in, emp_wkf_id }: SvmEmployeeRow): Presence {
  if (prsnt_in === 'Attended') return 'Attended';
  return prsnt_in === 'Not Attended' && emp_wkf_id == null ? 'Not_Attended' : 'Escalation';
}

export function groupByPresence(rows: readonly SvmEmployeeRow[]): Record<Presence, PresenceGroup> {
  const group = (label: string, presence: Presence): PresenceGroup => {
    const all = rows.filter((row) => presenceOf(row) === presence);
    const seenIds = new Set<number>();
    const isFirst = ({ emp_id }: SvmEmployeeRow) => !seenIds.has(emp_id) && seenIds.add(emp_id);
    return { label, count: all.length, rows: all.filter(isFirst) };
  };
  return {
    Attended: group('Attended', 'Attended'),
    Not_Attended: group('Not Attended', 'Not_Attended'),
    Escalation: group('Week off', 'Escalation'),
  };
}
