import { namesAny, sameValue, textOf } from '../same';

/** A record as it is shown, typed and sent. */
export type Values = Readonly<Record<string, unknown>>;

/** The keys of values that make sense only together, such as a photo and where it was taken. */
export type Together = readonly (readonly string[])[];

/** What tells whether a value of a record is the same as another one. */
export type Same = (key: string, a: unknown, b: unknown) => boolean;

/** House 4.10 isn't house 4.1: two texts are the same by what they count only among the `numbers`. */
export const sameIn =
  (numbers: readonly string[] = []): Same =>
  (key, a, b) =>
    typeof a === 'string' && typeof b === 'string' && !numbers.includes(key)
      ? textOf(a) === textOf(b)
      : sameValue(a, b);

export const part = (record: Values, keys: readonly string[]): Values =>
  Object.fromEntries(keys.filter((key) => key in record).map((key) => [key, record[key]]));

/** The keys with those that belong to them. */
export const wholeGroupsOf = (keys: readonly string[], together: Together = []) => [
  ...new Set([...keys, ...together.filter((group) => group.some((key) => keys.includes(key))).flat()]),
];

/** What the user has changed of a record, letter by letter. What was sent and then set back is meant, too. */
export function changesIn(mine: Values, before: Values, sent: Values = {}): Values {
  const isChanged = (value: unknown, key: string) => textOf(value) !== textOf(before[key]);
  const isMeant = ([key, value]: [string, unknown]) =>
    isChanged(value, key) || (key in sent && isChanged(sent[key], key));
  return Object.fromEntries(Object.entries(mine).filter(isMeant));
}

/**
 * What the user has changed over the record as it is now. Where a colleague has made something of the same since, `mine`
 * puts that back as the user knows it, and `theirs` leaves it: the keys of those are `clashes`, and `news` what has
 * changed of them. What isn't among `now` the server doesn't show.
 */
export function merged(
  before: Values,
  changes: Values,
  now: Values,
  { together = [], same = sameIn() }: { together?: Together; same?: Same } = {},
) {
  const isTheirs = (key: string) => key in now && !same(key, now[key], before[key]);
  const isAgreed = (key: string) =>
    key in changes ? key in now && same(key, now[key], changes[key]) : !isTheirs(key);
  const groups = new Set(
    Object.keys(changes).map((key) => together.find((group) => group.includes(key)) ?? [key]),
  );
  const clashes = [...groups].filter((group) => group.some(isTheirs) && !group.every(isAgreed)).flat();
  return {
    news: clashes.filter(isTheirs),
    clashes,
    mine: { ...now, ...part(before, clashes), ...changes },
    theirs: { ...now, ...changes, ...Object.fromEntries(clashes.map((key) => [key, now[key]])) },
  };
}

/** A photo that travels inside its record comes back as an address. */
const bare = (value: unknown) => textOf(value).replace(/("base64":)"[^"]+"/g, '$1');

/**
 * Whether a value is the one that was sent. New photos are known by their addresses, whatever stands around them; one that
 * travelled inside its record may be anybody's: undefined.
 */
export function isSent(
  value: unknown,
  sent: unknown,
  photos: readonly string[],
  isSame = sameValue,
): boolean | undefined {
  const its = photos.filter((url) => namesAny(sent, [url]));
  const isWhole = [value].flat().length === [sent].flat().length;
  if (its.length) return isWhole && its.every((url) => namesAny(value, [url]));
  return isSame(value, sent) || (bare(value) === bare(sent) ? undefined : false);
}
