import type { KeptEntries } from '@app/providers/forms/kept-entries';
import { WorkflowTask } from '@app/pages/daily-work/work.records';

/* What was entered for a task of a day and isn't sent. Each stage is a form of its own, a plant's readings are one. */

export const stageForm = ({ wflw_id }: WorkflowTask, day: string, stge_id?: number) =>
  `${wflw_id} ${day} ${stge_id}`;
export const readingsForm = ({ wflw_id }: WorkflowTask, day: string) => `readings ${wflw_id} ${day}`;

const formOf = (entry: string) => entry.split('/').at(-2) ?? '';

const isOf = (task: WorkflowTask, day: string) => (form: string) =>
  form === readingsForm(task, day) || form.startsWith(`${task.wflw_id} ${day} `);

/** The names of the task's forms that hold something. */
export async function unsentForms(store: KeptEntries, task: WorkflowTask, day: string) {
  const kept = await store.names();
  // What begins with a blank is the form's own note.
  const entered = kept.filter((entry) => !entry.includes('/ '));
  return new Set(entered.map(formOf).filter(isOf(task, day)));
}

export function discardForms(store: KeptEntries, task: WorkflowTask, day: string) {
  return store.forget((entry) => isOf(task, day)(formOf(entry)));
}
