import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/api-service/same-id';
import { PhotoData } from '@app/town/photos/photo';
import { StagePhoto, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** A stage as the list of them takes it. One that was saved just now can be changed once its record is known. */
export function shown(stage: WorkflowStage, index: number) {
  const isKnown = !!stage.wflw_rn_stge_id;
  const done = isKnown || !!stage.stge_cmpltn;
  const name = stage.wflw_nm || `Stage ${index + 1}`;
  return { stage, name, done, required: isSet(stage.stge_rqrd_in), fixed: done && !isKnown };
}

/** What is missing before a stage can be saved for the first time. */
export function missing(stage: WorkflowStage, task: WorkflowTask, photos: number): string | undefined {
  if (stage.wflw_rn_stge_id) return undefined;
  if (photos < (task.mx_img_ct ?? 0)) return 'Please upload images to save the stage';
  if (!task.wflw_rn_id) return 'Please start run to save details';
  if (isSet(stage.strt_end_btn_in) && !(stage.act_strt_ts && stage.act_end_ts))
    return 'Please start / end stage to save details';
  return undefined;
}

export type Taken = Pick<PhotoData, 'taken' | 'at'> & { url: string };

/** The stage with the times that the server wants: begun when it was opened, or with an earlier photo. */
export function timed(stage: WorkflowStage, opened: Date, taken: readonly Taken[]): WorkflowStage {
  if (!isSet(stage.strt_end_btn_in)) return stage;
  const began = Math.min(+opened, ...taken.flatMap((photo) => (photo.taken ? [+photo.taken] : [])));
  return {
    ...stage,
    act_strt_ts: stage.act_strt_ts || new Date(began).toISOString(),
    act_end_ts: stage.act_end_ts || new Date().toISOString(),
  };
}

/**
 * Route and body that save a stage with what was entered. From the second time on its record is changed; then
 * an emptied comment adds none.
 */
export function savingOf(
  stage: WorkflowStage,
  task: WorkflowTask,
  taken: readonly Taken[],
  comment: string | undefined,
): [path: string, body: object] {
  const images = taken.map(
    ({ url, taken, at }): StagePhoto =>
      stage.images?.find(({ imge_dscrn_tx }) => imge_dscrn_tx === url) ?? {
        image: url,
        lat: at?.lat,
        long: at?.lng,
        i_ts: taken?.toISOString(),
        imge_id: null,
      },
  );
  const note = { wflw_rn_nte_tx: comment };
  const row = { ...stage, images, comment };
  if (!stage.wflw_rn_stge_id)
    return [
      'wf/user/workflow-run/stage',
      { stagDtls: { ...row, notes: [note] }, wfDtls: task, images, comments: comment },
    ];
  const notes = [...(stage.notes ?? []), ...(comment === '' ? [] : [note])];
  return [route`wf/run/stage/${stage.wflw_rn_stge_id}`, { ...row, notes }];
}

/**
 * What saves the rest of an entry whose first reply was lost, when the server has the stage as `known`.
 * Undefined when it has everything.
 */
export function restOf(
  known: WorkflowStage,
  stage: WorkflowStage,
  task: WorkflowTask,
  taken: readonly Taken[],
  comment: string | undefined,
): ReturnType<typeof savingOf> | undefined {
  const stored = known.images ?? [];
  const same = (photo: Taken, { imge_dscrn_tx, i_ts }: StagePhoto) =>
    photo.url === imge_dscrn_tx || (!!i_ts && Math.abs(+new Date(i_ts) - +(photo.taken ?? 0)) < 1000);
  const added = taken.filter((photo) => !stored.some((it) => same(photo, it)));
  // What a new record holds came from here; an older one may have a colleague's photos.
  const kept = stored.filter((it) => stage.wflw_rn_stge_id || taken.some((photo) => same(photo, it)));
  const hasComment = !comment || !!known.notes?.some((note) => note.wflw_rn_nte_tx === comment);
  if (!added.length && kept.length === stored.length && hasComment) return undefined;
  const photos = [...kept.map((it) => ({ url: it.imge_dscrn_tx! })), ...added];
  return savingOf(known, task, photos, hasComment ? '' : comment);
}
