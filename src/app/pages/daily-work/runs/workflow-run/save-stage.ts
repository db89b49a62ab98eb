import { route } from '@app/providers/api-service/route';
import { isSet, sameId, sameValue } from '@app/providers/same';
import { Sent } from '@app/providers/records/sent';
import { PhotoData } from '@app/town/photos/photo';
import { StagePhoto, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** A stage as the list of them takes it. One that was saved just now can be changed once its record is known. */
export function shown(stage: WorkflowStage, index: number) {
  const isKnown = !!stage.wflw_rn_stge_id;
  const done = isKnown || !!stage.stge_cmpltn;
  const name = stage.wflw_nm || `Stage ${index + 1}`;
  return { stage, name, done, required: isSet(stage.stge_rqrd_in), fixed: done && !isKnown };
}

/** How many photos a stage holds at most: one more goes to those that the server has already. */
export const roomIn = (stage?: WorkflowStage, task?: WorkflowTask) =>
  task?.mx_img_ct == null ? undefined : Math.max(task.mx_img_ct, (stage?.images?.length ?? 0) + 1);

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

/** What the user has entered: new photos, and a comment. */
interface Entered {
  taken: readonly Taken[];
  comment?: string;
}

/** The stage with the times that the server wants: begun when it was opened, or with an earlier photo. */
export function timed(stage: WorkflowStage, opened: Date, taken: readonly Taken[]): WorkflowStage {
  if (!isSet(stage.strt_end_btn_in)) return stage;
  const began = Math.min(+opened, ...taken.flatMap((it) => (it.taken ? [+new Date(it.taken)] : [])));
  return {
    ...stage,
    act_strt_ts: stage.act_strt_ts || new Date(began).toISOString(),
    act_end_ts: stage.act_end_ts || new Date().toISOString(),
  };
}

/** The stage as it was sent: the first time it stands beside its task. */
const sentStage = ({ body }: Sent): WorkflowStage => body.stagDtls ?? body;

const isNew = ({ imge_id }: StagePhoto) => !imge_id;

const isSame = (photo: StagePhoto, { i_ts }: StagePhoto) =>
  !!i_ts && Math.abs(+new Date(photo.i_ts ?? 0) - +new Date(i_ts)) < 1000;

/** How many of the notes say that. */
const saidIn = (notes: WorkflowStage['notes'], comment: string) =>
  notes?.filter(({ wflw_rn_nte_tx }) => sameValue(wflw_rn_nte_tx, comment)).length ?? 0;

/** Whether the comment that was sent stands there, if there was one: an earlier one may say the same. */
function hasComment(now: WorkflowStage, sent: Sent) {
  const { comment, notes } = sentStage(sent);
  return !comment || saidIn(now.notes, comment) >= saidIn(notes, comment);
}

/** The new photos of what was sent, and those that the server has got since. */
function photosSince(now: WorkflowStage, sent: Sent) {
  const { images } = sentStage(sent);
  const isKnown = ({ imge_id }: StagePhoto) => images?.some((it) => sameId(it.imge_id, imge_id));
  return { mine: images?.filter(isNew) ?? [], came: now.images?.filter((it) => !isKnown(it)) ?? [] };
}

/**
 * Finds the photos that were sent among those that the server has by now. It gives them addresses, and perhaps its own
 * times: then as many new ones as were sent are those, but only beside the user's comment. They may be a colleague's.
 */
function finder(now: WorkflowStage, sent?: Sent) {
  if (!sent) return () => undefined;
  const { mine, came } = photosSince(now, sent);
  const isAll = !!sentStage(sent).comment && hasComment(now, sent) && came.length === mine.length;
  return (photo: StagePhoto): StagePhoto | undefined => {
    const at = mine.findIndex((it) => isSame(it, photo));
    return at < 0 ? undefined : (came.find((it) => isSame(it, photo)) ?? (isAll ? came[at] : undefined));
  };
}

/** Whether the server has all that was sent of a stage; undefined when its photos may be a colleague's. */
export function isSaved(now: WorkflowStage, sent: Sent): boolean | undefined {
  const { mine, came } = photosSince(now, sent);
  if (!now.wflw_rn_stge_id || !hasComment(now, sent) || came.length < mine.length) return false;
  return !!sentStage(sent).comment || mine.every(finder(now, sent)) || undefined;
}

/**
 * Route and body that save what was entered for a stage, over what the server has of it `now`. From the second time on
 * its record is changed; then an emptied comment adds none. Undefined when all of it is there: some was `sent` before,
 * without a reply.
 */
export function savingOf(
  now: WorkflowStage,
  task: WorkflowTask,
  { taken, comment }: Entered,
  sent?: Sent,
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
  const storedAs = finder(now, sent);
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
  const isSaid =
    !!sent && (!comment || (sameValue(comment, sentStage(sent).comment) && hasComment(now, sent)));
  if (isSaid && !added.length && kept.length === stored.length) return undefined;
  const notes = [...(now.notes ?? []), ...(isSaid || comment === '' ? [] : [note])];
  return [route`wf/run/stage/${now.wflw_rn_stge_id}`, { ...row, notes }];
}
