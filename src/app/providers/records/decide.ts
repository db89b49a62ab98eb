import { addFullStop } from '../api-service/replies';
import { mentionsAnyFile, toComparableText } from '../compare';
import { IsSameValue, Values, findChangedValues, hasSentValue, merge, pick, createComparer } from './changes';
import type { Arrival, SentRequest } from './sent-request';
import type { ParentRecord, SharedRecord } from './shared-record';

type Question = readonly [
  heading: string,
  text: string,
  yesLabel: string,
  noLabel?: string,
  isDestructive?: boolean,
];

/**
 * A one-time action, such as closing a ticket. The user is asked first if there is a `question`, or if a colleague has
 * made a conflicting change.
 */
export interface OneTimeAction {
  /** The button that starts the action, such as "Close it". */
  confirmLabel: string;
  /** The button that cancels. Default: "Cancel". */
  cancelLabel?: string;
  /** The question's heading. Default: `confirmLabel`. */
  heading?: string;
  question?: string;
  /** Makes the `confirmLabel` button red, for an action that removes something. */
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
  /** Whether the form is unchanged since the `earlierRequest`. */
  isFormUnchanged?: boolean;
  savedValues?: SavedValues;
  /** Whether the server has refused to return the current record. */
  isRereadRefused?: boolean;
  action?: OneTimeAction;
}

/** What happens when the user saves, as decided by `decideChange()` or `decideAddition()`. */
export type Decision =
  /** The last save has arrived, though no reply came. Nothing is sent. */
  | { kind: 'arrived' }
  /** The current record couldn't be read. Nothing is sent. */
  | { kind: 'unread' }
  /**
   * Nothing is sent, and the user reads the `reason`.
   *
   * - 'over': the record can't be changed any more.
   * - 'unclear': the change may be done already.
   * - `isAlreadyDeleted`: the record was to be deleted, and is already gone.
   */
  | { kind: 'over' | 'unclear'; reason: string; isAlreadyDeleted?: boolean }
  /** The user is asked first. `yes` and `no`: what happens after each answer. */
  | { kind: 'asked'; question: Question; yes: Decision; no?: Decision }
  /** The user keeps a colleague's values, so nothing is left to send. */
  | { kind: 'theirs'; values: Values }
  | SendDecision;

export interface SendDecision {
  kind: 'sent';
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

const CONFLICT_HEADING = 'A colleague has changed this, too';
const DELETED_TEXT = 'This is already deleted. Nothing was sent this time.';
const PARENT_DELETED_TEXT = 'What this belongs to was deleted. Nothing was sent this time.';
const TOO_LATE_FOR_CHANGES_TEXT =
  "Your earlier entry was saved. What you changed after that can't be saved any more.";
const MAYBE_DONE_TEXT = 'This may be done already, by you or by a colleague. Nothing was sent again.';
const SAVED_BEFORE_TEXT = 'An earlier try has saved this, too. Please check it.';
const SEND_AGAIN_QUESTION = ['Send it again?', 'An earlier try may have arrived.', 'Send again'] as const;
export const FIRST_IS_SAVED_TEXT = 'Your earlier entry was saved, without your last changes.';
const SAVE_ANOTHER_QUESTION = [
  'Saved already',
  `${FIRST_IS_SAVED_TEXT} Save this as another one?`,
  'Save another one',
] as const;

/**
 * Decides what happens when the user changes or deletes a record. `Records` calls this pure function and does what it
 * returns. `latestRow`: the current record; null if it was deleted, undefined if no reply came.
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
  record: SharedRecord<Row>,
  latestRow: Row | null | undefined,
  pendingChange: PendingChange,
): Decision {
  const { newValues, earlierRequest, isFormUnchanged, action } = pendingChange;
  if (latestRow === undefined) return { kind: 'unread' };
  const latestValues = latestRow ? record.values(latestRow) : {};
  const isSame = createComparer(record.numericKeys?.());
  const changes = newValues && findUserChanges(pendingChange, latestValues, isSame);
  // `changes` may lack values that the last save has stored already.
  const valuesToSave = newValues && {
    ...pick(newValues, Object.keys(earlierRequest?.changedValues ?? {})),
    ...changes,
  };
  const isSameAsEarlier =
    isFormUnchanged && JSON.stringify(earlierRequest?.changedValues) === JSON.stringify(valuesToSave);
  const outcome = findLastSaveOutcome(record, latestRow, pendingChange);
  if (outcome === 'arrived' && isSameAsEarlier) return { kind: 'arrived' };
  if (!latestRow) return { kind: 'over', reason: DELETED_TEXT, isAlreadyDeleted: !newValues };
  const arrivedKeys = [earlierRequest?.changedValues, earlierRequest?.valuesOfEarlierTries].flatMap(
    (sent) => compareWithSent(latestValues, sent, isSame, earlierRequest?.photos).arrivedKeys,
  );
  const whyReadOnly = record.whyReadOnly?.(latestRow);
  const mayHaveArrived = outcome === 'unclear' || outcome === 'unread';
  const mightDoTwice = mayHaveArrived && isSameAsEarlier && !!action;
  const isShown = arrivedKeys.some((key) => toComparableText(latestValues[key]));
  if (isShown && mayHaveArrived && (whyReadOnly || mightDoTwice))
    return {
      kind: 'unclear',
      reason: `${addFullStop(record.describe(Object.keys(latestValues), latestValues))} ${MAYBE_DONE_TEXT}`,
    };
  if (whyReadOnly)
    return { kind: 'over', reason: outcome === 'arrived' ? TOO_LATE_FOR_CHANGES_TEXT : whyReadOnly };
  const decision = mergeOrAsk(record, latestValues, pendingChange, changes, [...new Set(arrivedKeys)]);
  return mightDoTwice || outcome === 'unread'
    ? { kind: 'asked', question: SEND_AGAIN_QUESTION, yes: decision }
    : decision;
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
export function findLastSaveOutcome<Row>(
  record: SharedRecord<Row>,
  latestRow: Row | null,
  { earlierRequest, isRereadRefused }: PendingChange,
) {
  if (!earlierRequest) return 'none';
  if (isRereadRefused) return 'unread';
  const hasArrived = hasChangeArrived(record, latestRow, earlierRequest);
  if (hasArrived === undefined) return 'unclear';
  return hasArrived ? 'arrived' : 'missing';
}

/**
 * Decides what happens when the user adds a record.
 *
 * - `latestParent`: the record that the new one belongs to
 * - `arrival`: whether the last save has arrived although it got no reply
 * - `isFormUnchanged`: whether the form is unchanged since that save
 * - `addsSecondRecord`: whether saving again adds a second record
 */
export function decideAddition<Row>(
  parent: Pick<ParentRecord<Row>, 'whyReadOnly'>,
  latestParent: Row | null | undefined,
  {
    arrival,
    isFormUnchanged,
    addsSecondRecord,
  }: { arrival: Arrival; isFormUnchanged: boolean; addsSecondRecord: boolean },
): Decision {
  if (arrival && isFormUnchanged) return { kind: 'arrived' };
  if (latestParent === undefined) return { kind: 'unread' };
  const reason = latestParent ? parent.whyReadOnly?.(latestParent) : PARENT_DELETED_TEXT;
  if (reason) return { kind: 'over', reason: arrival ? TOO_LATE_FOR_CHANGES_TEXT : reason };
  const yes: Decision = { kind: 'sent', values: {}, changedValues: {}, valuesOfEarlierTries: {} };
  if (arrival === undefined) return { kind: 'asked', question: SEND_AGAIN_QUESTION, yes };
  return arrival && addsSecondRecord ? { kind: 'asked', question: SAVE_ANOTHER_QUESTION, yes } : yes;
}

function findUserChanges(
  { seenValues, newValues, typedKeys, earlierRequest }: PendingChange,
  latestValues: Values,
  isSame: IsSameValue,
): Values {
  // The record may have any of the values that were sent without a reply.
  const changedValues = {
    ...findChangedValues(newValues!, seenValues, earlierRequest?.changedValues ?? {}),
    ...findChangedValues(newValues!, seenValues, earlierRequest?.valuesOfEarlierTries),
  };
  // A new value in the form can come from a colleague: the record has the same, and the user hasn't typed it.
  const isFromColleague = (key: string) => typedKeys && isSame(key, newValues![key], latestValues[key]);
  const isFromUser = (key: string) =>
    typedKeys?.includes(key) || (key in changedValues && !isFromColleague(key));
  return pick(newValues!, Object.keys(newValues!).filter(isFromUser));
}

function mergeOrAsk<Row>(
  record: SharedRecord<Row>,
  latestValues: Values,
  { seenValues, newValues, earlierRequest, savedValues, action }: PendingChange,
  changes: Values | null,
  arrivedKeys: readonly string[],
): Decision {
  const isSame = createComparer(record.numericKeys?.());
  // Whether the screen still shows a value from before the user's own last save.
  const isOutdated = (key: string) =>
    savedValues!.olderValues.some((older) => isSame(key, older[key], seenValues[key]));
  const keysSavedByUser = compareWithSent(latestValues, savedValues?.newValues, isSame).arrivedKeys.filter(
    isOutdated,
  );
  const seenOrOwnValues = { ...seenValues, ...pick(latestValues, [...arrivedKeys, ...keysSavedByUser]) };
  const allSeenValues = Object.fromEntries(
    Object.keys(latestValues).map((key) => [key, seenOrOwnValues[key]]),
  );
  const { changedByColleague, conflicts, mine, theirs } = merge(
    seenOrOwnValues,
    changes ?? allSeenValues,
    latestValues,
    {
      valueGroups: changes ? record.valueGroups : [],
      isSame,
    },
  );
  const keysNoLongerInForm = arrivedKeys.filter((key) => newValues && !(key in newValues));
  // For an unchanged form, note all values. If no reply comes, they show whether it has arrived.
  const changesToNote = action || Object.keys(changes ?? {}).length ? changes : newValues;
  const decideToSend = (values: Values): SendDecision => ({
    kind: 'sent',
    values,
    changedValues:
      changesToNote &&
      Object.fromEntries(
        Object.entries(changesToNote).filter(([key, value]) => isSame(key, value, values[key])),
      ),
    valuesOfEarlierTries: pick(latestValues, arrivedKeys),
    noticeAfterSave: keysNoLongerInForm.length
      ? `${addFullStop(record.describe(keysNoLongerInForm, latestValues))} ${SAVED_BEFORE_TEXT}`
      : earlierRequest?.noticeAfterSave,
  });
  if (action) {
    if (!changedByColleague.length && !action.question) return decideToSend(mine);
    const colleagueText = changedByColleague.length ? record.describe(changedByColleague, latestValues) : '';
    const texts = [
      action.question,
      colleagueText && !changes ? `This has changed: ${colleagueText}` : colleagueText,
    ].filter(Boolean);
    const question = [
      action.heading ?? action.confirmLabel,
      texts.join('\n\n'),
      action.confirmLabel,
      action.cancelLabel,
      !changes || action.isDestructive,
    ] as const;
    return { kind: 'asked', question, yes: decideToSend(mine) };
  }
  if (!conflicts.length) return decideToSend(mine);
  const differing = conflicts.filter((key) => !isSame(key, mine[key], theirs[key]));
  const [theirText, myText] = [theirs, mine].map((values) => record.describe(differing, values));
  const text = theirText === myText ? theirText : `Theirs: ${theirText}\n\nYours: ${myText}`;
  const hasNothingElse = Object.keys(changes!).every((key) => isSame(key, theirs[key], latestValues[key]));
  return {
    kind: 'asked',
    question: [CONFLICT_HEADING, text, 'Save mine', 'Keep theirs'],
    yes: { ...decideToSend(mine), theirValues: latestValues },
    no: hasNothingElse ? { kind: 'theirs', values: theirs } : decideToSend(theirs),
  };
}

function compareWithSent(
  latestValues: Values,
  sent: SentRequest['changedValues'],
  isSame: IsSameValue,
  photos: readonly string[] = [],
) {
  const comparableValues = Object.entries(sent ?? {}).filter(([key]) => key in latestValues);
  const compared = comparableValues.map(
    ([key, value]) =>
      [key, hasSentValue(latestValues[key], value, photos, (a, b) => isSame(key, a, b))] as const,
  );
  // `isThere` is undefined for a photo that can't be compared. It counts as there if all the rest is.
  const isMissing = compared.some(([, isThere]) => isThere === false);
  return {
    isMissing,
    arrivedKeys: compared.flatMap(([key, isThere]) => ((isThere ?? !isMissing) ? key : [])),
  };
}

/**
 * Whether a change has arrived: the record has the new values, or is deleted as intended. Undefined if nobody can tell.
 */
export function hasChangeArrived<Row>(
  { values, numericKeys }: Pick<SharedRecord<Row>, 'values' | 'numericKeys'>,
  latestRow: Row | null,
  { changedValues, photos }: SentRequest,
): boolean | undefined {
  if (!changedValues || !latestRow) return !changedValues && !latestRow;
  const { isMissing, arrivedKeys } = compareWithSent(
    values(latestRow),
    changedValues,
    createComparer(numericKeys?.()),
    photos,
  );
  // If the record has one of the request's new photos, the whole request has arrived.
  const hasOwnPhoto = mentionsAnyFile(pick(changedValues, arrivedKeys), photos);
  return (
    !isMissing &&
    (hasOwnPhoto ||
      (arrivedKeys.length > 0 && arrivedKeys.length === Object.keys(changedValues).length) ||
      undefined)
  );
}
