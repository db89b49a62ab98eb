import { namesAny, sameValue, textOf } from '../same';

/** The values of a record by their keys, as they are shown, entered or sent. */
export type Values = Readonly<Record<string, unknown>>;

/** Groups of keys whose values belong together, such as a photo and where it was taken. */
export type Together = readonly (readonly string[])[];

/** Whether two values of the field `key` are equal. */
export type Same = (key: string, a: unknown, b: unknown) => boolean;

/**
 * Returns the function that compares the values of a record. Two texts are compared as numbers only if `numbers` lists
 * their key: house 4.10 isn't house 4.1.
 */
export const sameIn =
  (numbers: readonly string[] = []): Same =>
  (key, a, b) =>
    typeof a === 'string' && typeof b === 'string' && !numbers.includes(key)
      ? textOf(a) === textOf(b)
      : sameValue(a, b);

/** Returns a record that has only these keys. */
export const part = (record: Values, keys: readonly string[]): Values =>
  Object.fromEntries(keys.filter((key) => key in record).map((key) => [key, record[key]]));

/** Returns the keys, and all other keys of the groups that they belong to. */
export const wholeGroupsOf = (keys: readonly string[], together: Together = []) => [
  ...new Set([...keys, ...together.filter((group) => group.some((key) => keys.includes(key))).flat()]),
];

/**
 * Returns the values of `mine` that the user has changed: those whose text differs from `before`. Also returns values
 * that an earlier attempt has changed (`sent`) and the user has then set back: the server might have stored the sent
 * ones.
 */
export function changesIn(mine: Values, before: Values, sent: Values = {}): Values {
  const isChanged = (value: unknown, key: string) => textOf(value) !== textOf(before[key]);
  const isChangedOrSetBack = ([key, value]: [string, unknown]) =>
    isChanged(value, key) || (key in sent && isChanged(sent[key], key));
  return Object.fromEntries(Object.entries(mine).filter(isChangedOrSetBack));
}

/**
 * Merges the user's `changes` into the record as it is `now`. `before` is the record as the user saw it.
 *
 * If a colleague has changed the same value differently, or one that belongs together with it, there is a conflict. So
 * there are two results: `mine` has the user's values for the keys in conflict, `theirs` the colleague's. Without a
 * conflict both are the same. `clashes` are the keys in conflict, `news` those of them that the colleague has changed.
 *
 * Keys that are missing in `now` are values that the server never returns. Nobody can tell whether a colleague has
 * changed these, so they cause no conflict.
 */
export function merged(
  before: Values,
  changes: Values,
  now: Values,
  { together = [], same = sameIn() }: { together?: Together; same?: Same } = {},
) {
  const hasColleagueChanged = (key: string) => key in now && !same(key, now[key], before[key]);
  const isSameForBoth = (key: string) =>
    key in changes ? key in now && same(key, now[key], changes[key]) : !hasColleagueChanged(key);
  const groups = new Set(
    Object.keys(changes).map((key) => together.find((group) => group.includes(key)) ?? [key]),
  );
  const clashes = [...groups]
    .filter((group) => group.some(hasColleagueChanged) && !group.every(isSameForBoth))
    .flat();
  return {
    news: clashes.filter(hasColleagueChanged),
    clashes,
    mine: { ...now, ...part(before, clashes), ...changes },
    theirs: { ...now, ...changes, ...Object.fromEntries(clashes.map((key) => [key, now[key]])) },
  };
}

/**
 * Returns a value as text, without the contents of photos. If a photo is sent inside its record, the server returns an
 * address in its place, so the two can't be compared.
 */
const withoutPhotoData = (value: unknown) => textOf(value).replace(/("base64":)"[^"]+"/g, '$1');

/**
 * Whether a value from the server is the one that was sent. New photos are recognised by their addresses (`photos`),
 * whatever else the value contains. Returns undefined if the values differ only in the contents of a photo that was
 * sent inside its record: the photo at the server might be a colleague's.
 */
export function isSent(
  value: unknown,
  sent: unknown,
  photos: readonly string[],
  isSame = sameValue,
): boolean | undefined {
  const sentPhotos = photos.filter((url) => namesAny(sent, [url]));
  const hasSameLength = [value].flat().length === [sent].flat().length;
  if (sentPhotos.length) return hasSameLength && sentPhotos.every((url) => namesAny(value, [url]));
  return isSame(value, sent) || (withoutPhotoData(value) === withoutPhotoData(sent) ? undefined : false);
}
