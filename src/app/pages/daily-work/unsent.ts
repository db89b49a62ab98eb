import type { KeptEntries } from '@app/providers/forms/kept-entries';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/* Names of the drafts for one task on one day. Each stage has a draft of its own. All readings of a plant share one. */

export const stageForm = ({ wflw_id }: WorkflowTask, day: string, stge_id?: number) =>
  `${wflw_id} ${day} ${stge_id}`;
export const readingsForm = ({ wflw_id }: WorkflowTask, day: string) => `readings ${wflw_id} ${day}`;

const formOf = (part: string) => part.split('/').at(-2) ?? '';

const isOf = (task: WorkflowTask, day: string) => (form: string) =>
  form === readingsForm(task, day) || form.startsWith(`${task.wflw_id} ${day} `);

/** Returns the names of the task's forms that have a draft. */
export async function unsentForms(kept: KeptEntries, task: WorkflowTask, day: string) {
  // Drafts are stored in parts. Those whose names begin with a space, such as `SENT`, don't contain the user's input.
  const inputParts = (await kept.names()).filter((part) => !part.includes('/ '));
  return new Set(inputParts.map(formOf).filter(isOf(task, day)));
}

/** Deletes the task's drafts: all of them, or only those of these `stages`. */
export function discardForms(
  kept: KeptEntries,
  task: WorkflowTask,
  day: string,
  stages?: readonly WorkflowStage[],
) {
  const forms = stages?.map(({ stge_id }) => stageForm(task, day, stge_id));
  const isDiscarded = forms ? (form: string) => forms.includes(form) : isOf(task, day);
  return kept.forget((part) => isDiscarded(formOf(part)));
}
