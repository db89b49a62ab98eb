import type { Values } from '@app/providers/records/changes';
import type { AssignmentParams, TaskAssignments, WorkflowAssignment } from './places.records';
import { formatWardNames } from './ward-names';

/** A task's current row. `isAmbiguous`: the app can't tell which of several rows the user opened. */
export type AssignmentRow = Pick<AssignmentParams, 'data' | 'edit_in'> & { isAmbiguous?: true };

export const taskKeyOf = ({ wflw_id, wflw_nm, fnce_ctgry_nm, ...area }: WorkflowAssignment) =>
  `${wflw_id} ${formatWardNames(area)}/${fnce_ctgry_nm}/${wflw_nm}`;

export const assignmentKeyOf = ({ usr_id, schde_id }: WorkflowAssignment) =>
  `${usr_id ?? ''}/${schde_id ?? ''}`;

export function rowsOfTask(
  task: WorkflowAssignment,
  { Assigned, Unassigned }: TaskAssignments,
): AssignmentRow[] {
  const ownRows = (rows: WorkflowAssignment[] | null | undefined, edit_in: 0 | 1) =>
    (rows ?? []).filter((it) => taskKeyOf(it) === taskKeyOf(task)).map((data) => ({ data, edit_in }));
  return [...ownRows(Assigned, 1), ...ownRows(Unassigned, 0)];
}

export function findOpenedRow(
  rows: readonly AssignmentRow[],
  openedTask: WorkflowAssignment,
  isOneOfSeveral?: boolean,
  sentValues?: Values | null,
): AssignmentRow | null {
  if (!rows.length) return null;
  if (rows.length === 1 && !isOneOfSeveral) return rows[0];
  const rowWith = (assignment: WorkflowAssignment) =>
    rows.find(({ data }) => assignmentKeyOf(data) === assignmentKeyOf(assignment));
  return (
    rowWith(openedTask) ?? rowWith({ ...openedTask, ...sentValues }) ?? { ...rows[0], isAmbiguous: true }
  );
}
