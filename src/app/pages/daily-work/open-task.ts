import { isSet } from '@app/providers/same';
import { RunDone, RunOf, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

export const SANITARY = '/app/tabs/tickets/Location-Monitoring/sanitary';

/**
 * Notes in each group of tasks from which route it was loaded (`listed`). `Runs` needs that to load the list again, and
 * find out whether the work on a task has begun or ended since.
 */
export const listedBy =
  (listed: string) =>
  <Group extends TaskGroup>(groups: readonly Group[] | null) =>
    (groups ?? []).map((group) => ({ ...group, listed }));

/** Whether the day's work on a task is complete. */
export const isDone = (task: WorkflowTask) => isSet(task.today_wrk_start_in) && isSet(task.today_wrk_end_in);

/**
 * Returns the address that a task opens, and the record for it: `screens.open(...openTask(task, group, day))`. A
 * complete task opens its summary, any other the screen where work is entered. `group`: the group that lists the task.
 * `day`: the date as `24-12-2026`, used if the group has none.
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

/** Like `openTask()`, but even a complete task opens the screen where work is entered. */
export function openWork({ wf: task, ...rest }: RunOf): [address: string, record: RunOf] {
  const wf = { ...task, wflw_id: task.wflw_id || task.wfid, wflw_nm: task.wflw_nm || task.wfnm };
  return [task.hndlr_txt || `${SANITARY}/workRun`, { wf, ...rest }];
}
