import { isSet } from '@app/providers/same';
import { RunDone, RunOf, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

export const SANITARY = '/app/tabs/tickets/Location-Monitoring/sanitary';

/**
 * Adds `listed` to each group of tasks: the server route that the group was loaded from. `Runs` loads it again to see
 * whether a task was begun or completed since.
 */
export const listedBy =
  (listed: string) =>
  <Group extends TaskGroup>(groups: readonly Group[] | null) =>
    (groups ?? []).map((group) => ({ ...group, listed }));

/** Whether the day's work on a task is complete. */
export const isDone = (task: WorkflowTask) => isSet(task.today_wrk_start_in) && isSet(task.today_wrk_end_in);

/**
 * Returns what `screens.open()` needs to open a task: the address of a screen, and a record. A complete task opens its
 * summary, any other task the screen where work is entered. `group` is the group that lists the task. If it has no
 * date, `day` is used, such as `24-12-2026`.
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

/** Returns the address and the record that open the screen for entering work, even if the task is complete. */
export function openWork({ wf: task, ...rest }: RunOf): [address: string, record: RunOf] {
  const wf = { ...task, wflw_id: task.wflw_id || task.wfid, wflw_nm: task.wflw_nm || task.wfnm };
  return [task.hndlr_txt || `${SANITARY}/workRun`, { wf, ...rest }];
}
