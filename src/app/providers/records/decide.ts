import { sentence } from '../api-service/replies';
import { namesAny, textOf } from '../same';
import { IsSameValue, Values, changesIn, isSent, merge, pick, comparerFor } from './changes';
import type { Arrival, SentRequest } from './sent-request';
import type { ParentRecord, SharedRecord } from './shared-record';

type Question = readonly [header: string, text: string, yes: string, no?: string, removes?: boolean];

/**
 * A one-time action, such as closing a ticket. The user is asked first if there is a `question`, or if a colleague has
 * made a conflicting change.
 */
export interface OneTimeAction {
  /** The button that starts the action, such as "Close it". */
  confirmLabel: string;
  /** The button that cancels. Default: "Cancel". */
  cancelLabel?: string;
  /** The question's heading. Default: the text of the `yes` button. */
  header?: string;
  question?: string;
  /** Makes the `yes` button red, for an action that removes something. */
  isDestructive?: boolean;
}

/** What the user has saved in a record, so that it isn't mistaken for a colleague's change. */
export interface SavedValues {
  newValues: Values;
  /** The record's older values, from before the user's saves. */
  olderValues: readonly Values[];
}

export interface PendingChange {
  /** The record's values as the user saw them. */
  seenValues: Values;
  /** The values to save. Null deletes the record. */
  newValues: Values | null;
  /** Keys of the values that the user has changed in the form; undefined without a form. */
  typedKeys?: readonly string[];
  /** The last save, if it got no reply: it may have arrived. */
  earlierRequest?: SentRequest;
  /** Whether the form is unchanged since the `earlier` save. */
  isUnchangedSince?: boolean;
  saved?: SavedValues;
  /** Whether the server has refused to return the current record. */
  isRefused?: boolean;
  action?: OneTimeAction;
}

/** What happens when the user saves, as decided by `decideChange()` or `decideAddition()`. */
export type Decision =
  /** The last save has arrived, though no reply came. Nothing is sent. */
  | { is: 'arrived' }
  /** The current record couldn't be read. Nothing is sent. */
  | { is: 'unread' }
  /**
   * Nothing is sent, and the user reads `why`.
   *
   * - 'over': the record can't be changed any more.
   * - 'unclear': the change may be done already.
   * - `isDone`: the record was to be deleted, and is already gone.
   */
  | { is: 'over' | 'unclear'; why: string; isDone?: boolean }
  /** The user is asked first. `yes` and `no`: what happens after each answer. */
  | { is: 'asked'; question: Question; yes: Decision; no?: Decision }
  /** The user keeps a colleague's values, so nothing is left to send. */
  | { is: 'theirs'; values: Values }
  | SendDecision;

export interface SendDecision {
  is: 'sent';
  /** All values of the record, with the user's changes merged in. */
  values: Values;
  /** The user's changes, without the record's other values. Null deletes the record. */
  changedValues: Values | null;
  /** Values that earlier saves have stored in the record, although no reply came. */
  valuesOfEarlierTries: Values;
  /** Shown after the save, if an earlier one has stored something that the form no longer has. */
  noticeAfterSave?: string;
  /** After "Save mine": the colleague's version, which the user has now seen. */
  theirValues?: Values;
}

const CHANGED = 'A colleague has changed this, too';
const GONE = 'This is already deleted. Nothing was sent this time.';
const PARENT_GONE = 'What this belongs to was deleted. Nothing was sent this time.';
const YOURS = "Your earlier entry was saved. What you changed after that can't be saved any more.";
const NOT_SHOWN = 'This may be done already, by you or by a colleague. Nothing was sent again.';
const ARRIVED = 'An earlier try has saved this, too. Please check it.';
const AGAIN = ['Send it again?', 'An earlier try may have arrived.', 'Send again'] as const;
export const FIRST_IS_SAVED = 'Your earlier entry was saved, without your last changes.';
const ANOTHER = ['Saved already', `${FIRST_IS_SAVED} Save this as another one?`, 'Save another one'] as const;

/**
 * Decides what happens when the user changes or deletes a record. `Records` calls this pure function and does what it
 * returns. `row`: the current record; null if it was deleted, undefined if no reply came.
 *
 * 1. If the last save has arrived after all, and the form hasn't changed since, nothing is sent.
 * 2. If the record can't be changed any more, nothing is sent, and the user reads why.
 * 3. Otherwise the user's changes are merged into the record, and the result is sent. If a colleague has changed the
 *    same values, the user is asked first.
 *
 * If the last save may have arrived, the same one-time `action` is never sent again without a question.
 *
 * The table in decide.spec.ts has an example of each case. See also docs/sending.md.
 */
export function decideChange<Row>(
  of: SharedRecord<Row>,
  row: Row | null | undefined,
  pending: PendingChange,
): Decision {
  const { newValues, earlierRequest, isUnchangedSince, action } = pending;
  if (row === undefined) return { is: 'unread' };
  const now = row ? of.values(row) : {};
  const same = comparerFor(of.numericKeys?.());
  const changes = newValues && changesOf(pending, now, same);
  // `changes` may lack values that the last save has stored already.
  const wanted = newValues && {
    ...pick(newValues, Object.keys(earlierRequest?.changedValues ?? {})),
    ...changes,
  };
  const isSameAsEarlier =
    isUnchangedSince && JSON.stringify(earlierRequest?.changedValues) === JSON.stringify(wanted);
  const outcome = lastSaveOutcome(of, row, pending);
  if (outcome === 'arrived' && isSameAsEarlier) return { is: 'arrived' };
  if (!row) return { is: 'over', why: GONE, isDone: !newValues };
  const stored = [earlierRequest?.changedValues, earlierRequest?.valuesOfEarlierTries].flatMap(
    (sent) => compareWithSent(now, sent, same, earlierRequest?.photos).there,
  );
  const why = of.whyReadOnly?.(row);
  const mayHaveArrived = outcome === 'unclear' || outcome === 'unread';
  const mightDoTwice = mayHaveArrived && isSameAsEarlier && !!action;
  const isShown = stored.some((key) => textOf(now[key]));
  if (isShown && mayHaveArrived && (why || mightDoTwice))
    return { is: 'unclear', why: `${sentence(of.describe(Object.keys(now), now))} ${NOT_SHOWN}` };
  if (why) return { is: 'over', why: outcome === 'arrived' ? YOURS : why };
  const decision = mergeOrAsk(of, now, pending, changes, [...new Set(stored)]);
  return mightDoTwice || outcome === 'unread' ? { is: 'asked', question: AGAIN, yes: decision } : decision;
}

/**
 * If the last save got no reply, returns what has become of it:
 *
 * - 'none': there was no such save.
 * - 'arrived': the record has the values that were sent.
 * - 'missing': the record doesn't have them.
 * - 'unclear': the record doesn't show enough to tell.
 * - 'unread': the server has refused to return the record.
 */
export function lastSaveOutcome<Row>(
  of: SharedRecord<Row>,
  row: Row | null,
  { earlierRequest, isRefused }: PendingChange,
) {
  if (!earlierRequest) return 'none';
  if (isRefused) return 'unread';
  const hasArrived = isApplied(of, row, earlierRequest);
  if (hasArrived === undefined) return 'unclear';
  return hasArrived ? 'arrived' : 'missing';
}

/**
 * Decides what happens when the user adds a record.
 *
 * - `row`: the record that the new one belongs to
 * - `found`: whether the last save has arrived although it got no reply
 * - `isAsSent`: whether the form is unchanged since that save
 * - `another`: whether saving again adds a second record
 */
export function decideAddition<Row>(
  parent: Pick<ParentRecord<Row>, 'whyReadOnly'>,
  row: Row | null | undefined,
  { found, isAsSent, another }: { found: Arrival; isAsSent: boolean; another: boolean },
): Decision {
  if (found && isAsSent) return { is: 'arrived' };
  if (row === undefined) return { is: 'unread' };
  const why = row ? parent.whyReadOnly?.(row) : PARENT_GONE;
  if (why) return { is: 'over', why: found ? YOURS : why };
  const yes: Decision = { is: 'sent', values: {}, changedValues: {}, valuesOfEarlierTries: {} };
  if (found === undefined) return { is: 'asked', question: AGAIN, yes };
  return found && another ? { is: 'asked', question: ANOTHER, yes } : yes;
}

function changesOf(
  { seenValues, newValues, typedKeys, earlierRequest }: PendingChange,
  now: Values,
  same: IsSameValue,
): Values {
  // The record may have any of the values that were sent without a reply.
  const differing = {
    ...changesIn(newValues!, seenValues, earlierRequest?.changedValues ?? {}),
    ...changesIn(newValues!, seenValues, earlierRequest?.valuesOfEarlierTries),
  };
  // A new value in the form can come from a colleague: the record has the same, and the user hasn't typed it.
  const isFromColleague = (key: string) => typedKeys && same(key, newValues![key], now[key]);
  const isFromUser = (key: string) => typedKeys?.includes(key) || (key in differing && !isFromColleague(key));
  return pick(newValues!, Object.keys(newValues!).filter(isFromUser));
}

function mergeOrAsk<Row>(
  of: SharedRecord<Row>,
  now: Values,
  { seenValues, newValues, earlierRequest, saved, action }: PendingChange,
  changes: Values | null,
  stored: readonly string[],
): Decision {
  const same = comparerFor(of.numericKeys?.());
  // Whether the screen still shows a value from before the user's own last save.
  const isOutdated = (key: string) =>
    saved!.olderValues.some((older) => same(key, older[key], seenValues[key]));
  const savedByUser = compareWithSent(now, saved?.newValues, same).there.filter(isOutdated);
  const known = { ...seenValues, ...pick(now, [...stored, ...savedByUser]) };
  const allKnown = Object.fromEntries(Object.keys(now).map((key) => [key, known[key]]));
  const { news, conflicts, mine, theirs } = merge(known, changes ?? allKnown, now, {
    together: changes ? of.valueGroups : [],
    same,
  });
  const noLongerWanted = stored.filter((key) => newValues && !(key in newValues));
  // For an unchanged form, note all values. If no reply comes, they show whether it has arrived.
  const own = action || Object.keys(changes ?? {}).length ? changes : newValues;
  const toSend = (values: Values): SendDecision => ({
    is: 'sent',
    values,
    changedValues:
      own && Object.fromEntries(Object.entries(own).filter(([key, value]) => same(key, value, values[key]))),
    valuesOfEarlierTries: pick(now, stored),
    noticeAfterSave: noLongerWanted.length
      ? `${sentence(of.describe(noLongerWanted, now))} ${ARRIVED}`
      : earlierRequest?.noticeAfterSave,
  });
  if (action) {
    if (!news.length && !action.question) return toSend(mine);
    const newsText = news.length ? of.describe(news, now) : '';
    const texts = [action.question, newsText && !changes ? `This has changed: ${newsText}` : newsText].filter(
      Boolean,
    );
    const question = [
      action.header ?? action.confirmLabel,
      texts.join('\n\n'),
      action.confirmLabel,
      action.cancelLabel,
      !changes || action.isDestructive,
    ] as const;
    return { is: 'asked', question, yes: toSend(mine) };
  }
  if (!conflicts.length) return toSend(mine);
  const differing = conflicts.filter((key) => !same(key, mine[key], theirs[key]));
  const [theirText, myText] = [theirs, mine].map((values) => of.describe(differing, values));
  const text = theirText === myText ? theirText : `Theirs: ${theirText}\n\nYours: ${myText}`;
  const hasNothingElse = Object.keys(changes!).every((key) => same(key, theirs[key], now[key]));
  return {
    is: 'asked',
    question: [CHANGED, text, 'Save mine', 'Keep theirs'],
    yes: { ...toSend(mine), theirValues: now },
    no: hasNothingElse ? { is: 'theirs', values: theirs } : toSend(theirs),
  };
}

function compareWithSent(
  now: Values,
  sent: SentRequest['changedValues'],
  same: IsSameValue,
  photos: readonly string[] = [],
) {
  const shown = Object.entries(sent ?? {}).filter(([key]) => key in now);
  const compared = shown.map(
    ([key, value]) => [key, isSent(now[key], value, photos, (a, b) => same(key, a, b))] as const,
  );
  // `isThere` is undefined for a photo that can't be compared. It counts as there if all the rest is.
  const isMissing = compared.some(([, isThere]) => isThere === false);
  return { isMissing, there: compared.flatMap(([key, isThere]) => ((isThere ?? !isMissing) ? key : [])) };
}

/**
 * Whether a change has arrived: the record has the new values, or is deleted as intended. Undefined if nobody can tell.
 */
export function isApplied<Row>(
  { values, numericKeys }: Pick<SharedRecord<Row>, 'values' | 'numericKeys'>,
  now: Row | null,
  { changedValues, photos }: SentRequest,
): boolean | undefined {
  if (!changedValues || !now) return !changedValues && !now;
  const { isMissing, there } = compareWithSent(
    values(now),
    changedValues,
    comparerFor(numericKeys?.()),
    photos,
  );
  // If the record has one of the request's new photos, the whole request has arrived.
  const isOwn = namesAny(pick(changedValues, there), photos);
  return (
    !isMissing &&
    (isOwn || (there.length > 0 && there.length === Object.keys(changedValues).length) || undefined)
  );
}
