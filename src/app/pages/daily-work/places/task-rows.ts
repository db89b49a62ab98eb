import type { Values } from '@app/providers/records/changes';
import type { AssignmentOf, TaskAssignments, WorkflowAssignment } from './places.records';
import { wardNames } from './ward-names';

/** A row of a task, as re-read. `isUnclear`: the task has several, and the app can't tell which one the user opened. */
export type TaskNow = Pick<AssignmentOf, 'data' | 'edit_in'> & { isUnclear?: true };

export const taskId = ({ wflw_id, wflw_nm, fnce_ctgry_nm, ...area }: WorkflowAssignment) =>
  `${wflw_id} ${wardNames(area)}/${fnce_ctgry_nm}/${wflw_nm}`;

/** Returns a text that identifies a row of a task: a task has one row for each combination of employee and schedule. */
export const workId = ({ usr_id, schde_id }: WorkflowAssignment) => `${usr_id ?? ''}/${schde_id ?? ''}`;

/** Returns all rows of a task in the list. If several employees do the task, each has a row. */
export function rowsOfTask(task: WorkflowAssignment, { Assigned, Unassigned }: TaskAssignments): TaskNow[] {
  const ownRows = (rows: WorkflowAssignment[] | null | undefined, edit_in: 0 | 1) =>
    (rows ?? []).filter((it) => taskId(it) === taskId(task)).map((data) => ({ data, edit_in }));
  return [...ownRows(Assigned, 1), ...ownRows(Unassigned, 0)];
}

/**
 * Finds the row that the user has opened (`known`) among the task's current `rows`. Returns null if the task was
 * deleted.
 *
 * A task can have several rows, one for each combination of employee and schedule. So these two identify the row. An
 * earlier save without a reply may already have changed them to the values in `sent`.
 */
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
