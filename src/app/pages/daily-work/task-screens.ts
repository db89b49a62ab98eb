import { isFlagSet } from '@app/providers/compare';
import { CompletedTaskParams, TaskParams, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

export const SANITARY_PATH = '/app/tabs/tickets/Location-Monitoring/sanitary';

export const tagWithListRoute =
  (rte: string) =>
  <Group extends TaskGroup>(groups: readonly Group[] | null) =>
    (groups ?? []).map((group) => ({ ...group, listRoute: rte }));

export const isDone = (task: WorkflowTask) =>
  isFlagSet(task.today_wrk_start_in) && isFlagSet(task.today_wrk_end_in);

/** A completed task opens its summary, any other the screen for entering work. */
export function taskScreenOf(
  task: WorkflowTask,
  group: TaskGroup,
  day?: string,
): [address: string, record: TaskParams | CompletedTaskParams] {
  const date = group.frmtd_dt || day;
  return isDone(task)
    ? [`${SANITARY_PATH}/runDetails`, { data: task, date, ctgry: group }]
    : workScreenOf({ wf: task, date, ctgry: group });
}

export function workScreenOf({ wf: task, ...rest }: TaskParams): [address: string, record: TaskParams] {
  const wf = { ...task, wflw_id: task.wflw_id || task.wfid, wflw_nm: task.wflw_nm || task.wfnm };
  return [task.hndlr_txt || `${SANITARY_PATH}/workRun`, { wf, ...rest }];
}
