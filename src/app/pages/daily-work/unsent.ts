import { KeyValueStore } from '@app/providers/device/key-value-store';
import { forgetEntries, keptEntries } from '@app/providers/forms/kept-entries';
import { localDay, turned } from '@app/providers/days';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/* What was entered for a task of a day and isn't sent. Each stage is a form of its own, a plant's readings are one. */

export const stageForm = ({ wflw_id }: WorkflowTask, day: string, stge_id?: number) =>
  `${wflw_id} ${day} ${stge_id}`;
export const readingsForm = ({ wflw_id }: WorkflowTask, day: string) => `readings ${wflw_id} ${day}`;

/** Both, with the day in brackets. */
const FORM = /^(?:readings )?\d+ (\d\d-\d\d-\d{4})(?: \d+)?$/;

const formOf = (entry: string) => entry.split('/').at(-2) ?? '';

const isOf = (task: WorkflowTask, day: string) => (form: string) =>
  form === readingsForm(task, day) || form.startsWith(`${task.wflw_id} ${day} `);

/** Whether it was begun for a task of a day that no list reaches back to. */
export function isPast(entry: string) {
  const [, day] = FORM.exec(formOf(entry)) ?? [];
  return !!day && turned(day) < localDay(14);
}

/** The names of the task's forms that hold something. */
export async function unsentForms(store: KeyValueStore, task: WorkflowTask, day: string) {
  const kept = await keptEntries(store);
  // What begins with a blank is the form's own note.
  const entered = kept.filter((entry) => !entry.includes('/ '));
  return new Set(entered.map(formOf).filter(isOf(task, day)));
}

/** All of them, or only those of some stages. */
export function discardForms(
  store: KeyValueStore,
  task: WorkflowTask,
  day: string,
  stages?: readonly WorkflowStage[],
) {
  const forms = stages?.map(({ stge_id }) => stageForm(task, day, stge_id));
  const isIt = forms ? (form: string) => forms.includes(form) : isOf(task, day);
  return forgetEntries(store, (entry) => isIt(formOf(entry)));
}
