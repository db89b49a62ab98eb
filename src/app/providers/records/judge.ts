import { sentence } from '../api-service/replies';
import { namesAny, textOf } from '../same';
import { Same, Values, changesIn, isSent, merged, part, sameIn } from './changes';
import type { Found, Sent } from './sent';
import type { Shared, Under } from './shared';

/** A question for `Messages.confirm()`. `removes`: whether "yes" deletes something, so that its button is red. */
type Question = readonly [header: string, text: string, yes: string, no?: string, removes?: boolean];

/**
 * A one-time action, such as closing a ticket or deleting a record. The user is asked to confirm it if there is a
 * `question`, or if a colleague has made a conflicting change.
 */
export interface Step {
  /** The text of the button that starts the action, such as "Close it". */
  yes: string;
  /** The text of the button that cancels. Default: "Cancel". */
  no?: string;
  /** The heading of the question. Default: the text of `yes`. */
  header?: string;
  question?: string;
  /** Whether the action removes something, such as a flat from its building, though the record itself stays. */
  removes?: boolean;
}

/**
 * What the user has saved in a record since the app was started. The screen might still show older values, until it
 * loads the record again. Without this note, the user's own changes would then look like a colleague's.
 */
export interface Saved {
  /** By key, the value that the user has saved last. */
  to: Values;
  /** What the user has replaced. Example: 5 and 7, if they have changed a price from 5 to 7, and then to 8. */
  before: readonly Values[];
}

/** What the user wants to change in a record, and what they know about it. `Records` collects this for `judge`. */
export interface Wish {
  /** The record's values as the user saw them. */
  seen: Values;
  /** The new values, possibly with unchanged ones. Null if the user wants to delete the record. */
  to: Values | null;
  /** The keys of the values that the user has changed in the form; undefined without a form. */
  typed?: readonly string[];
  /** An earlier attempt to save, if it got no reply: it may have arrived. */
  earlier?: Sent;
  /** Whether the form is unchanged since an earlier save that got no reply (`earlier`). */
  isAsSent?: boolean;
  /** What the user has saved in this record before. */
  saved?: Saved;
  /** Whether the server has refused to return the current record. If so, its last known version is used. */
  isRefused?: boolean;
  /** A colleague's values that the user kept ("Keep theirs") when they last tried to save. */
  theirs?: Values;
  /** Why the last attempt was impossible, such as "It is closed." Used if the server won't return the record now. */
  whyNot?: string;
  step?: Step;
}

/** What `judge()` and `judgeNew()` decide about a change or a new record. */
export type Verdict =
  /** The earlier attempt has arrived, with the same values. Nothing is sent again. */
  | { is: 'arrived' }
  /** The current record couldn't be read, because no reply came. Nothing is sent. */
  | { is: 'unread' }
  /**
   * Nothing is sent, and the user reads `why`.
   *
   * - 'over': the record is deleted, or can't be changed any more.
   * - 'unclear': the change may be done already, by the user or a colleague.
   *
   * `isDone`: the user wanted to delete the record, and it is already gone.
   */
  | { is: 'over' | 'unclear'; why: string; isDone?: boolean }
  /** The user is asked first. `yes` and `no` are the verdicts after each answer. Without a verdict, nothing is sent. */
  | { is: 'asked'; question: Question; yes: Verdict; no?: Verdict }
  /** The user keeps a colleague's values, and has no other changes. Nothing is sent. */
  | { is: 'theirs'; values: Values }
  | Sending;

/** The decision to send the record. */
export interface Sending {
  is: 'sent';
  /** All values of the record, with the user's changes merged in. */
  values: Values;
  /**
   * The user's own changes, without those of colleagues; null deletes the record. If no reply comes, but the record
   * has these changes, the request has arrived.
   */
  to: Values | null;
  /** Values that the record already has, because earlier saves have arrived although no reply came. */
  left: Values;
  /**
   * A message to show after saving. Example: the user saved the price 7, got no reply, and then saved only a new name.
   * If the 7 was stored after all, they read "Price 7. An earlier try has saved this, too. Please check it."
   */
  besides?: string;
  /**
   * If the user has chosen "Save mine": the record with the colleague's changes. It is remembered, so that the user
   * isn't asked about the same changes again.
   */
  read?: Values;
  /** If the user has chosen "Keep theirs": the colleague's values, which stay in the record. */
  theirs?: Values;
}

const CHANGED = 'A colleague has changed this, too';
const GONE = 'This is already deleted. Nothing was sent this time.';
const OWNER_GONE = 'What this belongs to was deleted. Nothing was sent this time.';
const YOURS = "Your earlier entry was saved. What you changed after that can't be saved any more.";
const NOT_SHOWN = 'This may be done already, by you or by a colleague. Nothing was sent again.';
const ARRIVED = 'An earlier try has saved this, too. Please check it.';
const AGAIN = ['Send it again?', 'An earlier try may have arrived.', 'Send again'] as const;
export const FIRST_IS_SAVED = 'Your earlier entry was saved, without your last changes.';
const ANOTHER = ['Saved already', `${FIRST_IS_SAVED} Save this as another one?`, 'Save another one'] as const;

/**
 * Decides what happens when the user changes or deletes a record. `Records` calls this pure function and does what the
 * verdict says. `row` is the record as re-read right before: null if it was deleted, undefined if no reply came.
 *
 * 1. If an earlier attempt has arrived and the user wants nothing else, nothing is sent again.
 * 2. If the record is deleted or can't be changed any more, nothing is sent, and the user reads why. The same happens
 *    if a one-time action (`step`), such as closing a ticket, may be done already.
 * 3. Otherwise the user's changes are merged into the record, and the result is sent. If a colleague has changed the
 *    same values, the user is asked first. They may also be asked if nobody knows whether an earlier attempt has
 *    arrived.
 *
 * The table in judge.spec.ts has an example of each case. See docs/sending.md for the steps before and after.
 */
export function judge<Row>(of: Shared<Row>, row: Row | null | undefined, wish: Wish): Verdict {
  const { to, earlier, isAsSent, isRefused, theirs, whyNot, step } = wish;
  if (row === undefined) return { is: 'unread' };
  // If the server has refused the re-read, `row` may be old. So add the colleague's values that the user has accepted.
  const now = row ? { ...of.values(row), ...(isRefused && theirs) } : {};
  const same = sameIn(of.numbers?.());
  const changes = to && changesOf(wish, now, same);
  // `changes` may lack values that an earlier attempt has saved already. The user still wants them, so add them.
  const wanted = to && { ...part(to, Object.keys(earlier?.to ?? {})), ...changes };
  // Compares the values, too: if something is sent without a form, `isAsSent` is always true.
  const isSameAsEarlier = isAsSent && JSON.stringify(earlier?.to) === JSON.stringify(wanted);
  const fate = fateOf(of, row, wish);
  if (fate === 'arrived' && isSameAsEarlier) return { is: 'arrived' };
  if (!row) return { is: 'over', why: GONE, isDone: !to };
  // Keys of the values that the user's own earlier attempts have saved. They aren't a colleague's changes.
  const stored = [earlier?.to, earlier?.left].flatMap(
    (sent) => compareWithSent(now, sent, same, earlier?.photos).there,
  );
  const why = of.whyNot?.(row) ?? (isRefused ? whyNot : undefined);
  const mayHaveArrived = fate === 'unclear' || fate === 'unread';
  // Saving the same values twice is harmless, but doing a one-time action (`step`) twice might not be.
  const mightDoTwice = mayHaveArrived && isSameAsEarlier && !!step;
  // Whether the record shows what the user sent before. Empty values prove nothing: they may always have been empty.
  const isShown = stored.some((key) => textOf(now[key]));
  if (isShown && mayHaveArrived && (why || mightDoTwice))
    return { is: 'unclear', why: `${sentence(of.words(Object.keys(now), now))} ${NOT_SHOWN}` };
  if (why) return { is: 'over', why: fate === 'arrived' ? YOURS : why };
  const verdict = mergeOrAsk(of, now, wish, changes, [...new Set(stored)]);
  return mightDoTwice || fate === 'unread' ? { is: 'asked', question: AGAIN, yes: verdict } : verdict;
}

/**
 * Returns what has become of an earlier attempt without a reply. These results aren't the verdicts of `judge()`,
 * although some have the same name.
 *
 * - 'none': there was no such attempt.
 * - 'arrived': the record has the values that were sent.
 * - 'missing': the record doesn't have them.
 * - 'unclear': the record doesn't show enough to tell.
 * - 'unread': there is nothing to compare. The server has refused the re-read, or the attempt was made by an older
 *   version of the app, which didn't store its values.
 */
export function fateOf<Row>(of: Shared<Row>, row: Row | null, { earlier, isRefused }: Wish) {
  if (!earlier) return 'none';
  if (isRefused || earlier.to === undefined) return 'unread';
  const hasArrived = stands(of, row, earlier);
  if (hasArrived === undefined) return 'unclear';
  return hasArrived ? 'arrived' : 'missing';
}

/**
 * Decides what happens when the user adds a record.
 *
 * - `row`: the existing record that the new one belongs to, as re-read right before
 * - `found`: whether an earlier attempt has arrived
 * - `isAsSent`: whether the form is unchanged since that attempt
 * - `another`: whether sending the form again would add a second record. If so, the user is asked first.
 */
export function judgeNew<Row>(
  under: Pick<Under<Row>, 'whyNot'>,
  row: Row | null | undefined,
  { found, isAsSent, another }: { found: Found; isAsSent: boolean; another: boolean },
): Verdict {
  if (found && isAsSent) return { is: 'arrived' };
  if (row === undefined) return { is: 'unread' };
  const why = row ? under.whyNot?.(row) : OWNER_GONE;
  if (why) return { is: 'over', why: found ? YOURS : why };
  const yes: Verdict = { is: 'sent', values: {}, to: {}, left: {} };
  if (found === undefined) return { is: 'asked', question: AGAIN, yes };
  return found && another ? { is: 'asked', question: ANOTHER, yes } : yes;
}

/**
 * Returns the values that the user has changed. A value that they have changed back counts, too, if the server may have
 * stored the other value meanwhile. Example: see `changesIn()`.
 */
function changesOf({ seen, to, typed, earlier }: Wish, now: Values, same: Same): Values {
  const differing = changesIn(to!, seen, { ...earlier?.to, ...earlier?.left });
  // A value that the record already has, and that the user hasn't typed, comes from a colleague.
  const isFromColleague = (key: string) => typed && same(key, to![key], now[key]);
  const isFromUser = (key: string) => typed?.includes(key) || (key in differing && !isFromColleague(key));
  return part(to!, Object.keys(to!).filter(isFromUser));
}

/**
 * Merges the user's `changes` into the record as it is `now`, and returns the decision to send the result. Returns a
 * question instead if a colleague has changed the same values, or if a one-time action (`step`) has a `question`.
 *
 * - `changes`: null if the record is to be deleted
 * - `stored`: the keys of values that the user's own earlier attempts have saved. They aren't a colleague's changes.
 */
function mergeOrAsk<Row>(
  of: Shared<Row>,
  now: Values,
  { seen, to, earlier, saved, step }: Wish,
  changes: Values | null,
  stored: readonly string[],
): Verdict {
  const same = sameIn(of.numbers?.());
  // Whether the screen still shows an old value, which the user has replaced in an earlier save.
  const isOutdated = (key: string) => saved!.before.some((older) => same(key, older[key], seen[key]));
  const savedByUser = compareWithSent(now, saved?.to, same).there.filter(isOutdated);
  const known = { ...seen, ...part(now, [...stored, ...savedByUser]) };
  // Deleting a record affects all its values. So if a colleague has changed any of them, the user is told first.
  const allKnown = Object.fromEntries(Object.keys(now).map((key) => [key, known[key]]));
  // `clashes` are the keys in conflict, `news` those changed by a colleague. `merged()` explains them with an example.
  const { news, clashes, mine, theirs } = merged(known, changes ?? allKnown, now, {
    together: changes ? of.together : [],
    same,
  });
  const noLongerWanted = stored.filter((key) => to && !(key in to));
  // The values to look for if no reply comes: the user's changes, or all values if they have changed nothing.
  const own = step || Object.keys(changes ?? {}).length ? changes : to;
  const toSend = (values: Values): Sending => ({
    is: 'sent',
    values,
    to:
      own && Object.fromEntries(Object.entries(own).filter(([key, value]) => same(key, value, values[key]))),
    left: part(now, stored),
    besides: noLongerWanted.length
      ? `${sentence(of.words(noLongerWanted, now))} ${ARRIVED}`
      : earlier?.besides,
  });
  if (step) {
    if (!news.length && !step.question) return toSend(mine);
    const newsText = news.length ? of.words(news, now) : '';
    const texts = [step.question, newsText && !changes ? `This has changed: ${newsText}` : newsText].filter(
      Boolean,
    );
    const question = [
      step.header ?? step.yes,
      texts.join('\n\n'),
      step.yes,
      step.no,
      !changes || step.removes,
    ] as const;
    return { is: 'asked', question, yes: toSend(mine) };
  }
  if (!clashes.length) return toSend(mine);
  const differing = clashes.filter((key) => !same(key, mine[key], theirs[key]));
  const [theirText, myText] = [theirs, mine].map((values) => of.words(differing, values));
  // Both versions of a photo can have the same description. Then show it once, without "Theirs" and "Yours".
  const text = theirText === myText ? theirText : `Theirs: ${theirText}\n\nYours: ${myText}`;
  const hasNothingElse = Object.keys(changes!).every((key) => same(key, theirs[key], now[key]));
  return {
    is: 'asked',
    question: [CHANGED, text, 'Save mine', 'Keep theirs'],
    yes: { ...toSend(mine), read: now },
    no: hasNothingElse
      ? { is: 'theirs', values: theirs }
      : { ...toSend(theirs), theirs: part(theirs, clashes) },
  };
}

/**
 * Compares the record as it is `now` with the values that were `sent`.
 *
 * - `there`: the keys whose sent value the record has
 * - `isMissing`: whether the record has a different value for at least one key
 *
 * It can be unclear whether a photo in the record is the user's or a colleague's. It counts as the user's if the record
 * has all other values that were sent, because the server stores either the whole request or nothing.
 */
function compareWithSent(now: Values, sent: Sent['to'], same: Same, photos: readonly string[] = []) {
  const shown = Object.entries(sent ?? {}).filter(([key]) => key in now);
  const compared = shown.map(
    ([key, value]) => [key, isSent(now[key], value, photos, (a, b) => same(key, a, b))] as const,
  );
  const isMissing = compared.some(([, isThere]) => isThere === false);
  return { isMissing, there: compared.flatMap(([key, isThere]) => ((isThere ?? !isMissing) ? key : [])) };
}

/**
 * Whether a change has arrived: the record has the values that were sent (`to`), or is gone if it was to be deleted.
 * Returns undefined if nobody can tell, for example because the server returns only some of the values.
 */
export function stands<Row>(
  { values, numbers }: Pick<Shared<Row>, 'values' | 'numbers'>,
  now: Row | null,
  { to, photos }: Sent,
): boolean | undefined {
  // An older version of the app has sent this, without storing the values (`to`). So nobody can tell if it has arrived.
  if (to === undefined) return undefined;
  if (!to || !now) return !to && !now;
  const { isMissing, there } = compareWithSent(values(now), to, sameIn(numbers?.()), photos);
  // No other request contains the same new photos. So if the record has them, the whole request has arrived.
  const isOwn = namesAny(part(to, there), photos);
  return !isMissing && (isOwn || (there.length > 0 && there.length === Object.keys(to).length) || undefined);
}
