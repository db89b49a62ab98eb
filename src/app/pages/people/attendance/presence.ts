import { SvmEmployeeRow } from './attendance.records';

/** The views of a day, by the keys that they are known by. */
export type Presence = 'Attended' | 'Not_Attended' | 'Escalation';

interface PresenceGroup {
  label: string;
  /** how many rows the server has sent for it */
  count: number;
  /** those to show: who comes twice is shown once */
  rows: SvmEmployeeRow[];
}

/** What is neither of the two texts counts as a week off. */
export function presenceOf({ prsnt_in, emp_wkf_id }: SvmEmployeeRow): Presence {
  if (prsnt_in === 'Attended') return 'Attended';
  return prsnt_in === 'Not Attended' && emp_wkf_id == null ? 'Not_Attended' : 'Escalation';
}

/** Who came, who didn't, and who is on a week off. */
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
