import { isSet } from '@app/providers/same';
import { RunDone, RunOf, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

export const SANITARY = '/app/tabs/tickets/Location-Monitoring/sanitary';

/** Adds `listed` to each group: the route that re-reads the tasks. */
export const listedBy =
  (listed: string) =>
  <Group extends TaskGroup>(groups: readonly Group[] | null) =>
    (groups ?? []).map((group) => ({ ...group, listed }));

/** Whether the day's work on a task is complete. */
export const isDone = (task: WorkflowTask) => isSet(task.today_wrk_start_in) && isSet(task.today_wrk_end_in);

/**
 * Returns the address and record that open a task: its summary if it is complete, otherwise the screen for entering
 * work. `day` is used if the group has no date.
 */
export function openTask(
  task: WorkflowTask,
  group: TaskGroup,
  day?: string,
): [address: string, record: RunOf | RunDone] {
  const date = group.frmtd_dt || day;
  return isDone(task)
    ? [`${SANITARY}/runDetails`, { data: task, date, ctgry: group }]
    : openWork({ wf: task, date, ctgry: group });
}

/** Returns the address and record that open the screen for entering work. */
export function openWork({ wf: task, ...rest }: RunOf): [address: string, record: RunOf] {
  const wf = { ...task, wflw_id: task.wflw_id || task.wfid, wflw_nm: task.wflw_nm || task.wfnm };
  return [task.hndlr_txt || `${SANITARY}/workRun`, { wf, ...rest }];
}
