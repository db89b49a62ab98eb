import { isSet } from '@app/providers/same';
import { RunDone, RunOf, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

export const SANITARY = '/app/tabs/tickets/Location-Monitoring/sanitary';

/** The groups of a list of tasks, each with the question that has shown it: what has become of its tasks is asked there. */
export const listedBy =
  (listed: string) =>
  <Group extends TaskGroup>(groups: readonly Group[] | null) =>
    (groups ?? []).map((group) => ({ ...group, listed }));

/** Whether the day's run is over. */
export const isDone = (task: WorkflowTask) => isSet(task.today_wrk_start_in) && isSet(task.today_wrk_end_in);

/**
 * The screen that a task opens, and its record: `screens.open(...openTask(task, group, day))`. The group's own
 * day holds; `day`, as `24-12-2026`, is for groups that have none.
 */
export function openTask(
  task: WorkflowTask,
  ctgry: TaskGroup,
  day?: string,
): [address: string, record: RunOf | RunDone] {
  const date = ctgry.frmtd_dt || day;
  return isDone(task)
    ? [`${SANITARY}/runDetails`, { data: task, date, ctgry }]
    : openWork({ wf: task, date, ctgry });
}

/** The screen on which a task is done, whether or not it is over. */
export function openWork({ wf: task, ...of }: RunOf): [address: string, record: RunOf] {
  const wf = { ...task, wflw_id: task.wflw_id || task.wfid, wflw_nm: task.wflw_nm || task.wfnm };
  return [task.hndlr_txt || `${SANITARY}/workRun`, { wf, ...of }];
}
