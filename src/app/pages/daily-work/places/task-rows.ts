import type { Values } from '@app/providers/records/changes';
import type { AssignmentOf, TaskAssignments, WorkflowAssignment } from './places.records';
import { wardNames } from './ward-names';

/** A task by now; `isUnclear` where its rows don't tell which one is meant. */
export type TaskNow = Pick<AssignmentOf, 'data' | 'edit_in'> & { isUnclear?: true };

/** Tells a task from all others. */
export const taskId = ({ wflw_id, wflw_nm, fnce_ctgry_nm, ...area }: WorkflowAssignment) =>
  `${wflw_id} ${wardNames(area)}/${fnce_ctgry_nm}/${wflw_nm}`;

/** Who does it, and when: that tells its rows from each other. */
export const workId = ({ usr_id, schde_id }: WorkflowAssignment) => `${usr_id ?? ''}/${schde_id ?? ''}`;

/** The rows of a task: one for each worker. */
export function rowsOfTask(task: WorkflowAssignment, { Assigned, Unassigned }: TaskAssignments): TaskNow[] {
  const its = (rows: WorkflowAssignment[] | null | undefined, edit_in: 0 | 1) =>
    (rows ?? []).filter((it) => taskId(it) === taskId(task)).map((data) => ({ data, edit_in }));
  return [...its(Assigned, 1), ...its(Unassigned, 0)];
}

/**
 * What has become of the row that the user knows; null when the task is gone. One of several is known by its worker and
 * schedule, or by what was `sent` in their place.
 */
export function rowNow(
  rows: readonly TaskNow[],
  known: WorkflowAssignment,
  isOneOfSeveral?: boolean,
  sent?: Values | null,
): TaskNow | null {
  if (!rows.length) return null;
  if (rows.length === 1 && !isOneOfSeveral) return rows[0];
  const has = (work: WorkflowAssignment) => rows.find(({ data }) => workId(data) === workId(work));
  return has(known) ?? has({ ...known, ...sent }) ?? { ...rows[0], isUnclear: true };
}
