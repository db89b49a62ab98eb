import { isSet } from '@app/providers/same';
import { RunDone, RunOf, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

export const SANITARY = '/app/tabs/tickets/Location-Monitoring/sanitary';

/**
 * Adds `listed` to each group of tasks: the route of its list. `Runs` reads that list again, to find out whether a task
 * has begun or ended since.
 */
export const listedBy =
  (listed: string) =>
  <Group extends TaskGroup>(groups: readonly Group[] | null) =>
    (groups ?? []).map((group) => ({ ...group, listed }));

/** Whether the day's work on a task is complete. */
export const isDone = (task: WorkflowTask) => isSet(task.today_wrk_start_in) && isSet(task.today_wrk_end_in);

/**
 * Returns the screen that a task opens, and its record: `screens.open(...openTask(task, group, day))`. The task was
 * listed in `group`. `day`: the date as `24-12-2026`, used if the group has none.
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

/** Like `openTask()`, but returns the screen where the work is entered even if the task is complete. */
export function openWork({ wf: task, ...rest }: RunOf): [address: string, record: RunOf] {
  const wf = { ...task, wflw_id: task.wflw_id || task.wfid, wflw_nm: task.wflw_nm || task.wfnm };
  return [task.hndlr_txt || `${SANITARY}/workRun`, { wf, ...rest }];
}
