import { namesAny, sameValue, textOf } from '../same';

/** A record's values by key, such as `{ name: 'Oak', price: 5 }`. */
export type Values = Readonly<Record<string, unknown>>;

/** Keys of values that belong together, such as `[['photo', 'lat', 'lng']]`. A merge takes them all from one user. */
export type ValueGroups = readonly (readonly string[])[];

export type IsSameValue = (key: string, a: unknown, b: unknown) => boolean;

export const comparerFor =
  (numbers: readonly string[] = []): IsSameValue =>
  (key, a, b) =>
    typeof a === 'string' && typeof b === 'string' && !numbers.includes(key)
      ? textOf(a) === textOf(b)
      : sameValue(a, b);

/** Example: `pick({ a: 1, b: 2 }, ['a'])` returns `{ a: 1 }`. */
export const pick = (record: Values, keys: readonly string[]): Values =>
  Object.fromEntries(keys.filter((key) => key in record).map((key) => [key, record[key]]));

export const wholeGroupsOf = (keys: readonly string[], together: ValueGroups = []) => [
  ...new Set([...keys, ...together.filter((group) => group.some((key) => keys.includes(key))).flat()]),
];

/**
 * Returns the values that the user has changed. `sent`: the values of the last save, if that got no reply.
 *
 * Example: the user has changed 5 to 7 and saved, and now enters 5 again. The server may have stored the 7, so the 5
 * must be sent.
 */
export function changesIn(mine: Values, before: Values, sent: Values = {}): Values {
  const isChanged = (value: unknown, key: string) => textOf(value) !== textOf(before[key]);
  const isChangedOrSetBack = ([key, value]: [string, unknown]) =>
    isChanged(value, key) || (key in sent && isChanged(sent[key], key));
  return Object.fromEntries(Object.entries(mine).filter(isChangedOrSetBack));
}

/**
 * Three-way merge: applies the user's `changes` to the current record (`now`). `before`: the record as the user saw it.
 *
 * Example of a conflict: the price was 5, the user enters 7, and a colleague has saved 9. Returns:
 *
 * - `mine`: the record with the price 7
 * - `theirs`: the record with the price 9; without a conflict, the same as `mine`
 * - `conflicts`: the keys in conflict, here `price`
 * - `news`: the keys in conflict that the colleague has changed
 */
export function merge(
  before: Values,
  changes: Values,
  now: Values,
  { together = [], same = comparerFor() }: { together?: ValueGroups; same?: IsSameValue } = {},
) {
  const hasColleagueChanged = (key: string) => key in now && !same(key, now[key], before[key]);
  const isSameForBoth = (key: string) =>
    key in changes ? key in now && same(key, now[key], changes[key]) : !hasColleagueChanged(key);
  const groups = new Set(
    Object.keys(changes).map((key) => together.find((group) => group.includes(key)) ?? [key]),
  );
  const conflicts = [...groups]
    .filter((group) => group.some(hasColleagueChanged) && !group.every(isSameForBoth))
    .flat();
  return {
    news: conflicts.filter(hasColleagueChanged),
    conflicts,
    mine: { ...now, ...pick(before, conflicts), ...changes },
    theirs: { ...now, ...changes, ...Object.fromEntries(conflicts.map((key) => [key, now[key]])) },
  };
}

/** Removes a photo's `base64`: the app sends image data there, but the server returns an address. */
const withoutPhotoData = (value: unknown) => textOf(value).replace(/("base64":)"[^"]+"/g, '$1');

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
