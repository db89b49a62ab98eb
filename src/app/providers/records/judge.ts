import { sentence } from '../api-service/replies';
import { namesAny, textOf } from '../same';
import { Same, Values, changesIn, isSent, merged, part, sameIn } from './changes';
import type { Found, Sent } from './sent';
import type { Shared, Under } from './shared';

/** What the user is asked, what the buttons say, and whether "yes" takes something away. */
type Question = readonly [header: string, text: string, yes: string, no?: string, removes?: boolean];

/**
 * Something that is done or not, whatever stands there: what the button says that does it. The question comes first each
 * time, or without one only when a colleague has changed something.
 */
export interface Step {
  yes: string;
  /** "Cancel", unless told otherwise */
  no?: string;
  header?: string;
  question?: string;
  /** whether it takes something away, though the record itself stays */
  removes?: boolean;
}

/** What a user has saved of a record, and the same values as they knew or saved them before. */
export interface Saved {
  to: Values;
  before: readonly Values[];
}

/** What a user wants to change, and what they know. */
export interface Wish {
  /** the record as they know it */
  seen: Values;
  /** what they make of it, or all of it as their form has it; null takes it away */
  to: Values | null;
  /** the keys that they have typed, if it comes from a form */
  typed?: readonly string[];
  /** what went out before without a reply, and whether the form still says the same */
  earlier?: Sent;
  isAsSent?: boolean;
  /** what they have saved last, over what they knew then: a list may not show it yet */
  saved?: Saved;
  /** whether the server refuses to tell how the record is now: then it is taken as it was told last, or as they know it */
  isRefused?: boolean;
  /** what they have let stand of a colleague's, as it was then */
  theirs?: Values;
  /** why it couldn't be done when that was known last */
  whyNot?: string;
  step?: Step;
}

/** What becomes of it. */
export type Verdict =
  /** What went out before stands there. */
  | { is: 'arrived' }
  /** Nothing is sent: nobody knows how the record is now. */
  | { is: 'unread' }
  /** Nothing is sent: the record can't be changed any more, or it is done already, by whomever. */
  | { is: 'over' | 'unclear'; why: string; /** what the user wanted is so */ isDone?: boolean }
  /** The answer decides. Without one, or without what it leads to, nothing is sent. */
  | { is: 'asked'; question: Question; yes: Verdict; no?: Verdict }
  /** A colleague's stays, and nothing of the user's own is left. */
  | { is: 'theirs'; values: Values }
  | Sending;

export interface Sending {
  is: 'sent';
  /** the record's values as they go out */
  values: Values;
  /** the user's own among them: they stand there once it has arrived; null takes the record away */
  to: Values | null;
  /** what earlier tries have left on record */
  left: Values;
  /** what the user reads of that once this has arrived */
  besides?: string;
  /** what they have read of a colleague's, and set aside */
  read?: Values;
  /** what they have let stand of it */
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

/** Decides what becomes of a change. `row`: the record as it is now; null when it is gone, undefined when unread. */
export function judge<Row>(of: Shared<Row>, row: Row | null | undefined, wish: Wish): Verdict {
  const { to, earlier, isAsSent, isRefused, theirs, whyNot, step } = wish;
  if (row === undefined) return { is: 'unread' };
  const now = row ? { ...of.values(row), ...(isRefused && theirs) } : {};
  const same = sameIn(of.numbers?.());
  const changes = to && changesOf(wish, now, same);
  // What went out before is still wanted, though the screen may show it already.
  const wanted = to && { ...part(to, Object.keys(earlier?.to ?? {})), ...changes };
  const isAgain = isAsSent && JSON.stringify(earlier?.to) === JSON.stringify(wanted);
  const fate = fateOf(of, row, wish);
  if (fate === 'arrived' && isAgain) return { is: 'arrived' };
  if (!row) return { is: 'over', why: GONE, isDone: !to };
  // The keys of what the user's own earlier tries have stored.
  const stored = [earlier?.to, earlier?.left].flatMap(
    (sent) => arrivedOf(now, sent, same, earlier?.photos).there,
  );
  const why = of.whyNot?.(row) ?? (isRefused ? whyNot : undefined);
  const mayHaveArrived = fate === 'unclear' || fate === 'unread';
  // Done twice, a step may do harm.
  const mayBeDone = mayHaveArrived && isAgain && !!step;
  // An empty value may have stood there before.
  const isShown = stored.some((key) => textOf(now[key]));
  if (isShown && mayHaveArrived && (why || mayBeDone))
    return { is: 'unclear', why: `${sentence(of.words(Object.keys(now), now))} ${NOT_SHOWN}` };
  if (why) return { is: 'over', why: fate === 'arrived' ? YOURS : why };
  const agreed = agree(of, now, wish, changes, [...new Set(stored)]);
  return mayBeDone || fate === 'unread' ? { is: 'asked', question: AGAIN, yes: agreed } : agreed;
}

/** What became of the earlier try: 'unclear' where the record doesn't show it, 'unread' where nobody could look. */
export function fateOf<Row>(of: Shared<Row>, row: Row | null, { earlier, isRefused }: Wish) {
  if (!earlier) return 'none';
  if (isRefused || earlier.to === undefined) return 'unread';
  const isThere = stands(of, row, earlier);
  if (isThere === undefined) return 'unclear';
  return isThere ? 'arrived' : 'missing';
}

/**
 * Decides what becomes of a new record. `found` tells whether an earlier try has arrived, `row` what it is added to, and
 * `another` whether there may be a second one beside that.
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

/** What the user changes of the record: what they have typed, and what differs from the record as they know it. */
function changesOf({ seen, to, typed, earlier }: Wish, now: Values, same: Same): Values {
  const differs = changesIn(to!, seen, { ...earlier?.to, ...earlier?.left });
  // Beside a photo that the user has replaced, a form may show its place as a colleague has changed it.
  const isTheirs = (key: string) => typed && same(key, to![key], now[key]);
  const isMeant = (key: string) => typed?.includes(key) || (key in differs && !isTheirs(key));
  return part(to!, Object.keys(to!).filter(isMeant));
}

/**
 * Lays the user's changes over the record as it is now, and lets them decide where a colleague has changed the same.
 * `changes` is null when the record is taken away; `stored` are the keys of what their own earlier tries have stored.
 */
function agree<Row>(
  of: Shared<Row>,
  now: Values,
  { seen, to, earlier, saved, step }: Wish,
  changes: Values | null,
  stored: readonly string[],
): Verdict {
  const same = sameIn(of.numbers?.());
  // A screen that isn't renewed yet shows what stood there before the user's last save. That is no colleague's doing.
  const isOld = (key: string) => saved!.before.some((known) => same(key, known[key], seen[key]));
  const savedLast = arrivedOf(now, saved?.to, same).there.filter(isOld);
  const known = { ...seen, ...part(now, [...stored, ...savedLast]) };
  // Who takes a record away has all of it in view.
  const whole = Object.fromEntries(Object.keys(now).map((key) => [key, known[key]]));
  const { news, clashes, mine, theirs } = merged(known, changes ?? whole, now, {
    together: changes ? of.together : [],
    same,
  });
  const unwanted = stored.filter((key) => to && !(key in to));
  // A form that is saved without a change has arrived where all of it stands.
  const own = step || Object.keys(changes ?? {}).length ? changes : to;
  const send = (values: Values): Sending => ({
    is: 'sent',
    values,
    to: own && Object.fromEntries(Object.entries(own).filter(([key, it]) => same(key, it, values[key]))),
    left: part(now, stored),
    besides: unwanted.length ? `${sentence(of.words(unwanted, now))} ${ARRIVED}` : earlier?.besides,
  });
  if (step) {
    if (!news.length && !step.question) return send(mine);
    const said = news.length ? of.words(news, now) : '';
    const texts = [step.question, said && !changes ? `This has changed: ${said}` : said].filter(Boolean);
    const question = [
      step.header ?? step.yes,
      texts.join('\n\n'),
      step.yes,
      step.no,
      !changes || step.removes,
    ] as const;
    return { is: 'asked', question, yes: send(mine) };
  }
  if (!clashes.length) return send(mine);
  const keys = clashes.filter((key) => !same(key, mine[key], theirs[key]));
  const [their, your] = [theirs, mine].map((values) => of.words(keys, values));
  // A photo has no more than its name.
  const text = their === your ? their : `Theirs: ${their}\n\nYours: ${your}`;
  const isNothingLeft = Object.keys(changes!).every((key) => same(key, theirs[key], now[key]));
  return {
    is: 'asked',
    question: [CHANGED, text, 'Save mine', 'Keep theirs'],
    yes: { ...send(mine), read: now },
    no: isNothingLeft ? { is: 'theirs', values: theirs } : { ...send(theirs), theirs: part(theirs, clashes) },
  };
}

/**
 * What stands there now of what was sent, by its keys, and whether something is missing. All of it arrives at once: a
 * photo that can't be told from a colleague's is theirs if something else is missing.
 */
function arrivedOf(now: Values, sent: Sent['to'], same: Same, photos: readonly string[] = []) {
  const shown = Object.entries(sent ?? {}).filter(([key]) => key in now);
  const compared = shown.map(
    ([key, value]) => [key, isSent(now[key], value, photos, (a, b) => same(key, a, b))] as const,
  );
  const isMissing = compared.some(([, is]) => is === false);
  return { isMissing, there: compared.flatMap(([key, is]) => ((is ?? !isMissing) ? key : [])) };
}

/** Whether what was sent stands there now; undefined where nobody can tell, or the server shows only a part of it. */
export function stands<Row>(
  { values, numbers }: Pick<Shared<Row>, 'values' | 'numbers'>,
  now: Row | null,
  { to, photos }: Sent,
): boolean | undefined {
  // A version before this one may not have kept it.
  if (to === undefined) return undefined;
  if (!to || !now) return !to && !now;
  const { isMissing, there } = arrivedOf(values(now), to, sameIn(numbers?.()), photos);
  // No other record has these photos: with them all has arrived.
  const isOwn = namesAny(part(to, there), photos);
  return !isMissing && (isOwn || (there.length > 0 && there.length === Object.keys(to).length) || undefined);
}
