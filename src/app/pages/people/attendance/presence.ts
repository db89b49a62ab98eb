import { SvmEmployeeRow } from './attendance.records';

/** The three groups of workers on a day. `Escalation` stands for a week off. */
export type Presence = 'Attended' | 'Not_Attended' | 'Escalation';

interface PresenceGroup {
  label: string;
  /** number of the server's rows in this group */
  count: number;
  /** the rows to show. If a worker has several rows, only the first is shown */
  rows: SvmEmployeeRow[];
}

/** Returns a worker's group. A week off has an id, or a text other than "Attended" and "Not Attended". */
export function presenceOf({ prsnt_in, emp_wkf_id }: SvmEmployeeRow): Presence {
  if (prsnt_in === 'Attended') return 'Attended';
  return prsnt_in === 'Not Attended' && emp_wkf_id == null ? 'Not_Attended' : 'Escalation';
}

/** Groups the workers by whether they came, didn't come or are on a week off. */
export function byPresence(rows: readonly SvmEmployeeRow[]): Record<Presence, PresenceGroup> {
  const group = (label: string, presence: Presence): PresenceGroup => {
    const all = rows.filter((row) => presenceOf(row) === presence);
    const shown = new Set<number>();
    const isFirst = ({ emp_id }: SvmEmployeeRow) => !shown.has(emp_id) && shown.add(emp_id);
    return { label, count: all.length, rows: all.filter(isFirst) };
  };
  return {
    Attended: group('Attended', 'Attended'),
    Not_Attended: group('Not Attended', 'Not_Attended'),
    Escalation: group('Week off', 'Escalation'),
  };
}
