import type { Drafts } from '@app/providers/forms/drafts';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/* Names of a task's drafts: one for each stage, or one for all readings of a plant. */

/** Schedules are encoded, because a "/" separates the parts of a draft's name. */
const stagesOf = ({ wflw_id, schde_nm }: WorkflowTask, day: string) =>
  `${wflw_id} ${day} ${encodeURIComponent(schde_nm ?? '')} `;
export const stageForm = (task: WorkflowTask, day: string, stge_id?: number) =>
  `${stagesOf(task, day)}${stge_id}`;
export const readingsForm = ({ wflw_id }: WorkflowTask, day: string) => `readings ${wflw_id} ${day}`;

const formOf = (part: string) => part.split('/').at(-2) ?? '';

const isOf = (task: WorkflowTask, day: string) => (form: string) =>
  form === readingsForm(task, day) || form.startsWith(stagesOf(task, day));

export async function unsentForms(drafts: Drafts, task: WorkflowTask, day: string) {
  // Skip what the user hasn't entered: its name begins with a space.
  const inputParts = (await drafts.names()).filter((part) => !part.includes('/ '));
  return new Set(inputParts.map(formOf).filter(isOf(task, day)));
}

export function discardForms(
  drafts: Drafts,
  task: WorkflowTask,
  day: string,
  stages?: readonly WorkflowStage[],
) {
  const forms = stages?.map(({ stge_id }) => stageForm(task, day, stge_id));
  const isDiscarded = forms ? (form: string) => forms.includes(form) : isOf(task, day);
  return drafts.delete((part) => isDiscarded(formOf(part)));
}
