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

type Taken = Pick<PhotoData, 'taken' | 'at'> & { url: string };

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
