import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId, sameValue } from '@app/providers/compare';
import { SentRequest } from '@app/providers/records/sent-request';
import { PhotoData } from '@app/town/photos/photo';
import { StagePhoto, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** Describes a stage for `<app-stages>`. */
export function toStageItem(stage: WorkflowStage, index: number) {
  const isKnown = !!stage.wflw_rn_stge_id;
  const isSaved = isKnown || !!stage.stge_cmpltn;
  const name = stage.wflw_nm || `Stage ${index + 1}`;
  return { stage, name, isSaved, isRequired: isFlagSet(stage.stge_rqrd_in), isReadOnly: isSaved && !isKnown };
}

/** The maximum number of photos in a stage. Users can always add at least one. */
export const maxPhotosOf = (stage?: WorkflowStage, task?: WorkflowTask) =>
  task?.mx_img_ct == null ? undefined : Math.max(task.mx_img_ct, (stage?.images?.length ?? 0) + 1);

/** Returns a message if a stage lacks something, such as photos. Saved stages can always be saved again. */
export function findIncompleteReason(
  stage: WorkflowStage,
  task: WorkflowTask,
  photos: number,
): string | undefined {
  if (stage.wflw_rn_stge_id) return undefined;
  if (photos < (task.mx_img_ct ?? 0)) return 'Please upload images to save the stage';
  if (!task.wflw_rn_id) return 'Please start run to save details';
  if (isFlagSet(stage.strt_end_btn_in) && !(stage.act_strt_ts && stage.act_end_ts))
    return 'Please start / end stage to save details';
  return undefined;
}

type NewPhoto = Pick<PhotoData, 'taken' | 'at'> & { url: string };

interface StageInput {
  newPhotos: readonly NewPhoto[];
  comment?: string;
}

/** The work begins when the user opens the stage, or with the first photo if that is older. */
export function addTimes(
  stage: WorkflowStage,
  openedAt: Date,
  newPhotos: readonly NewPhoto[],
): WorkflowStage {
  if (!isFlagSet(stage.strt_end_btn_in)) return stage;
  const startedAtMs = Math.min(
    +openedAt,
    ...newPhotos.flatMap((it) => (it.taken ? [+new Date(it.taken)] : [])),
  );
  return {
    ...stage,
    act_strt_ts: stage.act_strt_ts || new Date(startedAtMs).toISOString(),
    act_end_ts: stage.act_end_ts || new Date().toISOString(),
  };
}

const sentStageOf = ({ body }: SentRequest): WorkflowStage => body.stagDtls ?? body;

const isNewPhoto = ({ imge_id }: StagePhoto) => !imge_id;

const isSamePhoto = (photo: StagePhoto, { i_ts }: StagePhoto) =>
  !!i_ts && Math.abs(+new Date(photo.i_ts ?? 0) - +new Date(i_ts)) < 1000;

const countNotes = (notes: WorkflowStage['notes'], comment: string) =>
  notes?.filter(({ wflw_rn_nte_tx }) => sameValue(wflw_rn_nte_tx, comment)).length ?? 0;

/** Earlier comments may have the same text. So count them. */
function containsSentComment(latestStage: WorkflowStage, sent: SentRequest) {
  const { comment, notes } = sentStageOf(sent);
  return !comment || countNotes(latestStage.notes, comment) >= countNotes(notes, comment);
}

function findPhotosSinceRequest(latestStage: WorkflowStage, sent: SentRequest) {
  const { images } = sentStageOf(sent);
  const isKnown = ({ imge_id }: StagePhoto) => images?.some((it) => sameId(it.imge_id, imge_id));
  return {
    sentPhotos: images?.filter(isNewPhoto) ?? [],
    storedPhotos: latestStage.images?.filter((it) => !isKnown(it)) ?? [],
  };
}

/** Returns a function that finds the stored copy of a sent photo, if it has arrived. */
function createStoredPhotoFinder(latestStage: WorkflowStage, sent?: SentRequest) {
  if (!sent) return () => undefined;
  const { sentPhotos, storedPhotos } = findPhotosSinceRequest(latestStage, sent);
  const haveAllArrived =
    !!sentStageOf(sent).comment &&
    containsSentComment(latestStage, sent) &&
    storedPhotos.length === sentPhotos.length;
  return (photo: StagePhoto): StagePhoto | undefined => {
    const index = sentPhotos.findIndex((it) => isSamePhoto(it, photo));
    return index < 0
      ? undefined
      : (storedPhotos.find((it) => isSamePhoto(it, photo)) ??
          (haveAllArrived ? storedPhotos[index] : undefined));
  };
}

/** Whether the stage is saved already; undefined if that is unclear. */
export function isStageSaved(latestStage: WorkflowStage, sent: SentRequest): boolean | undefined {
  const { sentPhotos, storedPhotos } = findPhotosSinceRequest(latestStage, sent);
  if (
    !latestStage.wflw_rn_stge_id ||
    !containsSentComment(latestStage, sent) ||
    storedPhotos.length < sentPhotos.length
  )
    return false;
  return (
    !!sentStageOf(sent).comment || sentPhotos.every(createStoredPhotoFinder(latestStage, sent)) || undefined
  );
}

/** Returns the request that saves a stage. */
export function createSaveRequest(
  latestStage: WorkflowStage,
  task: WorkflowTask,
  { newPhotos, comment }: StageInput,
  sent?: SentRequest,
): [path: string, body: object] | undefined {
  const stored = latestStage.images ?? [];
  const photos = newPhotos.map(({ url, taken, at }): StagePhoto => ({
    image: url,
    lat: at?.lat,
    long: at?.lng,
    i_ts: taken && new Date(taken).toISOString(),
    imge_id: null,
  }));
  const sentPhotos = sent ? (sentStageOf(sent).images ?? []).filter(isNewPhoto) : [];
  const findStored = createStoredPhotoFinder(latestStage, sent);
  const removed = sentPhotos.filter((it) => !photos.some((photo) => isSamePhoto(photo, it))).map(findStored);
  const kept = stored.filter((it) => !removed.includes(it));
  const added = photos.filter((photo) => !findStored(photo));
  const images = [...kept, ...added];
  const note = { wflw_rn_nte_tx: comment };
  const isFull = added.length && images.length > (task.mx_img_ct ?? Infinity);
  const row = { ...latestStage, images, comment, ...(isFull && { closeBtn: true }) };
  if (!latestStage.wflw_rn_stge_id)
    return [
      'wf/user/workflow-run/stage',
      { stagDtls: { ...row, notes: [note] }, wfDtls: task, images, comments: comment },
    ];
  const isCommentDone =
    !!sent &&
    (!comment || (sameValue(comment, sentStageOf(sent).comment) && containsSentComment(latestStage, sent)));
  if (isCommentDone && !added.length && kept.length === stored.length) return undefined;
  const notes = [...(latestStage.notes ?? []), ...(isCommentDone || comment === '' ? [] : [note])];
  return [route`wf/run/stage/${latestStage.wflw_rn_stge_id}`, { ...row, notes }];
}
