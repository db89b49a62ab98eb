import { route } from '@app/providers/api-service/route';
import { isSet, sameId, sameValue } from '@app/providers/same';
import { SentRequest } from '@app/providers/records/sent-request';
import { PhotoData } from '@app/town/photos/photo';
import { StagePhoto, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** Describes a stage for `<app-stages>`. */
export function shown(stage: WorkflowStage, index: number) {
  const isKnown = !!stage.wflw_rn_stge_id;
  const done = isKnown || !!stage.stge_cmpltn;
  const name = stage.wflw_nm || `Stage ${index + 1}`;
  return { stage, name, done, required: isSet(stage.stge_rqrd_in), fixed: done && !isKnown };
}

/** The maximum number of photos in a stage. Users can always add at least one. */
export const roomIn = (stage?: WorkflowStage, task?: WorkflowTask) =>
  task?.mx_img_ct == null ? undefined : Math.max(task.mx_img_ct, (stage?.images?.length ?? 0) + 1);

/** Returns a message if a stage lacks something, such as photos. Saved stages can always be saved again. */
export function missing(stage: WorkflowStage, task: WorkflowTask, photos: number): string | undefined {
  if (stage.wflw_rn_stge_id) return undefined;
  if (photos < (task.mx_img_ct ?? 0)) return 'Please upload images to save the stage';
  if (!task.wflw_rn_id) return 'Please start run to save details';
  if (isSet(stage.strt_end_btn_in) && !(stage.act_strt_ts && stage.act_end_ts))
    return 'Please start / end stage to save details';
  return undefined;
}

type Taken = Pick<PhotoData, 'taken' | 'at'> & { url: string };

interface Entered {
  taken: readonly Taken[];
  comment?: string;
}

/** The work begins when the user opens the stage, or with the first photo if that is older. */
export function timed(stage: WorkflowStage, opened: Date, taken: readonly Taken[]): WorkflowStage {
  if (!isSet(stage.strt_end_btn_in)) return stage;
  const began = Math.min(+opened, ...taken.flatMap((it) => (it.taken ? [+new Date(it.taken)] : [])));
  return {
    ...stage,
    act_strt_ts: stage.act_strt_ts || new Date(began).toISOString(),
    act_end_ts: stage.act_end_ts || new Date().toISOString(),
  };
}

const sentStage = ({ body }: SentRequest): WorkflowStage => body.stagDtls ?? body;

const isNew = ({ imge_id }: StagePhoto) => !imge_id;

const isSame = (photo: StagePhoto, { i_ts }: StagePhoto) =>
  !!i_ts && Math.abs(+new Date(photo.i_ts ?? 0) - +new Date(i_ts)) < 1000;

const countNotes = (notes: WorkflowStage['notes'], comment: string) =>
  notes?.filter(({ wflw_rn_nte_tx }) => sameValue(wflw_rn_nte_tx, comment)).length ?? 0;

/** Earlier comments may have the same text. So count them. */
function hasComment(now: WorkflowStage, sent: SentRequest) {
  const { comment, notes } = sentStage(sent);
  return !comment || countNotes(now.notes, comment) >= countNotes(notes, comment);
}

function photosSince(now: WorkflowStage, sent: SentRequest) {
  const { images } = sentStage(sent);
  const isKnown = ({ imge_id }: StagePhoto) => images?.some((it) => sameId(it.imge_id, imge_id));
  return { mine: images?.filter(isNew) ?? [], came: now.images?.filter((it) => !isKnown(it)) ?? [] };
}

function arrivalCheck(now: WorkflowStage, sent?: SentRequest) {
  if (!sent) return () => undefined;
  const { mine, came } = photosSince(now, sent);
  const isAll = !!sentStage(sent).comment && hasComment(now, sent) && came.length === mine.length;
  return (photo: StagePhoto): StagePhoto | undefined => {
    const at = mine.findIndex((it) => isSame(it, photo));
    return at < 0 ? undefined : (came.find((it) => isSame(it, photo)) ?? (isAll ? came[at] : undefined));
  };
}

/** Whether the stage is saved already; undefined if that is unclear. */
export function isSaved(now: WorkflowStage, sent: SentRequest): boolean | undefined {
  const { mine, came } = photosSince(now, sent);
  if (!now.wflw_rn_stge_id || !hasComment(now, sent) || came.length < mine.length) return false;
  return !!sentStage(sent).comment || mine.every(arrivalCheck(now, sent)) || undefined;
}

/** Returns the request that saves a stage. */
export function savingOf(
  now: WorkflowStage,
  task: WorkflowTask,
  { taken, comment }: Entered,
  sent?: SentRequest,
): [path: string, body: object] | undefined {
  const stored = now.images ?? [];
  const photos = taken.map(({ url, taken, at }): StagePhoto => ({
    image: url,
    lat: at?.lat,
    long: at?.lng,
    i_ts: taken && new Date(taken).toISOString(),
    imge_id: null,
  }));
  const sentPhotos = sent ? (sentStage(sent).images ?? []).filter(isNew) : [];
  const storedAs = arrivalCheck(now, sent);
  const removed = sentPhotos.filter((it) => !photos.some((photo) => isSame(photo, it))).map(storedAs);
  const kept = stored.filter((it) => !removed.includes(it));
  const added = photos.filter((photo) => !storedAs(photo));
  const images = [...kept, ...added];
  const note = { wflw_rn_nte_tx: comment };
  const isFull = added.length && images.length > (task.mx_img_ct ?? Infinity);
  const row = { ...now, images, comment, ...(isFull && { closeBtn: true }) };
  if (!now.wflw_rn_stge_id)
    return [
      'wf/user/workflow-run/stage',
      { stagDtls: { ...row, notes: [note] }, wfDtls: task, images, comments: comment },
    ];
  const isCommentDone =
    !!sent && (!comment || (sameValue(comment, sentStage(sent).comment) && hasComment(now, sent)));
  if (isCommentDone && !added.length && kept.length === stored.length) return undefined;
  const notes = [...(now.notes ?? []), ...(isCommentDone || comment === '' ? [] : [note])];
  return [route`wf/run/stage/${now.wflw_rn_stge_id}`, { ...row, notes }];
}
