import type { KeptEntries } from '@app/providers/forms/kept-entries';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/* What was entered for a task of a day and isn't sent. Each stage is a form of its own, a plant's readings are one. */

export const stageForm = ({ wflw_id }: WorkflowTask, day: string, stge_id?: number) =>
  `${wflw_id} ${day} ${stge_id}`;
export const readingsForm = ({ wflw_id }: WorkflowTask, day: string) => `readings ${wflw_id} ${day}`;

const formOf = (entry: string) => entry.split('/').at(-2) ?? '';

const isOf = (task: WorkflowTask, day: string) => (form: string) =>
  form === readingsForm(task, day) || form.startsWith(`${task.wflw_id} ${day} `);

/** The names of the task's forms that hold something. */
export async function unsentForms(kept: KeptEntries, task: WorkflowTask, day: string) {
  // What begins with a blank is the form's own note.
  const entered = (await kept.names()).filter((entry) => !entry.includes('/ '));
  return new Set(entered.map(formOf).filter(isOf(task, day)));
}

/** All of them, or only those of some stages. */
export function discardForms(
  kept: KeptEntries,
  task: WorkflowTask,
  day: string,
  stages?: readonly WorkflowStage[],
) {
  const forms = stages?.map(({ stge_id }) => stageForm(task, day, stge_id));
  const isIt = forms ? (form: string) => forms.includes(form) : isOf(task, day);
  return kept.forget((entry) => isIt(formOf(entry)));
}
