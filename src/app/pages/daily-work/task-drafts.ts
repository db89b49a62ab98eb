import type { Drafts } from '@app/providers/forms/drafts';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/* Names of a task's drafts: one for each stage, or one for all readings of a plant. */

/** Schedules are encoded, because a "/" separates the parts of a draft's name. */
const stageDraftPrefix = ({ wflw_id, schde_nm }: WorkflowTask, day: string) =>
  `${wflw_id} ${day} ${encodeURIComponent(schde_nm ?? '')} `;
export const stageDraftName = (task: WorkflowTask, day: string, stge_id?: number) =>
  `${stageDraftPrefix(task, day)}${stge_id}`;
export const readingsDraftName = ({ wflw_id }: WorkflowTask, day: string) => `readings ${wflw_id} ${day}`;

const draftNameOf = (part: string) => part.split('/').at(-2) ?? '';

const isDraftOf = (task: WorkflowTask, day: string) => (form: string) =>
  form === readingsDraftName(task, day) || form.startsWith(stageDraftPrefix(task, day));

export async function findDraftNames(drafts: Drafts, task: WorkflowTask, day: string) {
  // Skip what the user hasn't entered: its name begins with a space.
  const inputParts = (await drafts.readPartNames()).filter((part) => !part.includes('/ '));
  return new Set(inputParts.map(draftNameOf).filter(isDraftOf(task, day)));
}

export function discardDrafts(
  drafts: Drafts,
  task: WorkflowTask,
  day: string,
  stages?: readonly WorkflowStage[],
) {
  const names = stages?.map(({ stge_id }) => stageDraftName(task, day, stge_id));
  const isDiscarded = names ? (form: string) => names.includes(form) : isDraftOf(task, day);
  return drafts.delete((part) => isDiscarded(draftNameOf(part)));
}
