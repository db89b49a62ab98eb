import type { Values } from '@app/providers/records/changes';
import type { AssignmentOf, TaskAssignments, WorkflowAssignment } from './places.records';
import { wardNames } from './ward-names';

/** A task's current row. `isUnclear`: the app can't tell which of several rows the user opened. */
export type TaskNow = Pick<AssignmentOf, 'data' | 'edit_in'> & { isUnclear?: true };

export const taskId = ({ wflw_id, wflw_nm, fnce_ctgry_nm, ...area }: WorkflowAssignment) =>
  `${wflw_id} ${wardNames(area)}/${fnce_ctgry_nm}/${wflw_nm}`;

export const workId = ({ usr_id, schde_id }: WorkflowAssignment) => `${usr_id ?? ''}/${schde_id ?? ''}`;

export function rowsOfTask(task: WorkflowAssignment, { Assigned, Unassigned }: TaskAssignments): TaskNow[] {
  const ownRows = (rows: WorkflowAssignment[] | null | undefined, edit_in: 0 | 1) =>
    (rows ?? []).filter((it) => taskId(it) === taskId(task)).map((data) => ({ data, edit_in }));
  return [...ownRows(Assigned, 1), ...ownRows(Unassigned, 0)];
}

export function rowNow(
  rows: readonly TaskNow[],
  known: WorkflowAssignment,
  isOneOfSeveral?: boolean,
  sent?: Values | null,
): TaskNow | null {
  if (!rows.length) return null;
  if (rows.length === 1 && !isOneOfSeveral) return rows[0];
  const rowWith = (work: WorkflowAssignment) => rows.find(({ data }) => workId(data) === workId(work));
  return rowWith(known) ?? rowWith({ ...known, ...sent }) ?? { ...rows[0], isUnclear: true };
}
