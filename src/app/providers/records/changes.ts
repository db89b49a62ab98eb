import { mentionsAnyFile, sameValue, toComparableText } from '../compare';

/** A record's values by key, such as `{ name: 'Oak', price: 5 }`. */
export type Values = Readonly<Record<string, unknown>>;

/** Keys of values that belong together, such as `[['photo', 'lat', 'lng']]`. A merge takes them all from one user. */
export type ValueGroups = readonly (readonly string[])[];

export type IsSameValue = (key: string, a: unknown, b: unknown) => boolean;

export const createComparer =
  (numericKeys: readonly string[] = []): IsSameValue =>
  (key, a, b) =>
    typeof a === 'string' && typeof b === 'string' && !numericKeys.includes(key)
      ? toComparableText(a) === toComparableText(b)
      : sameValue(a, b);

/** Example: `pick({ a: 1, b: 2 }, ['a'])` returns `{ a: 1 }`. */
export const pick = (record: Values, keys: readonly string[]): Values =>
  Object.fromEntries(keys.filter((key) => key in record).map((key) => [key, record[key]]));

export const addGroupedKeys = (keys: readonly string[], valueGroups: ValueGroups = []) => [
  ...new Set([...keys, ...valueGroups.filter((group) => group.some((key) => keys.includes(key))).flat()]),
];

/**
 * Returns the values that the user has changed. `sentValues`: the values of the last save, if that got no reply.
 *
 * Example: the user has changed 5 to 7 and saved, and now enters 5 again. The server may have stored the 7, so the 5
 * must be sent.
 */
export function findChangedValues(newValues: Values, seenValues: Values, sentValues: Values = {}): Values {
  const isChanged = (value: unknown, key: string) =>
    toComparableText(value) !== toComparableText(seenValues[key]);
  const isChangedOrSetBack = ([key, value]: [string, unknown]) =>
    isChanged(value, key) || (key in sentValues && isChanged(sentValues[key], key));
  return Object.fromEntries(Object.entries(newValues).filter(isChangedOrSetBack));
}

/**
 * Three-way merge: applies the user's `changes` to the current record (`latestValues`). `seenValues`: the record as the
 * user saw it.
 *
 * Example of a conflict: the price was 5, the user enters 7, and a colleague has saved 9. Returns:
 *
 * - `mine`: the record with the price 7
 * - `theirs`: the record with the price 9; without a conflict, the same as `mine`
 * - `conflicts`: the keys in conflict, here `price`
 * - `changedByColleague`: the keys in conflict that the colleague has changed
 */
export function merge(
  seenValues: Values,
  changes: Values,
  latestValues: Values,
  { valueGroups = [], isSame = createComparer() }: { valueGroups?: ValueGroups; isSame?: IsSameValue } = {},
) {
  const hasColleagueChanged = (key: string) =>
    key in latestValues && !isSame(key, latestValues[key], seenValues[key]);
  const isSameForBoth = (key: string) =>
    key in changes
      ? key in latestValues && isSame(key, latestValues[key], changes[key])
      : !hasColleagueChanged(key);
  const groups = new Set(
    Object.keys(changes).map((key) => valueGroups.find((group) => group.includes(key)) ?? [key]),
  );
  const conflicts = [...groups]
    .filter((group) => group.some(hasColleagueChanged) && !group.every(isSameForBoth))
    .flat();
  return {
    changedByColleague: conflicts.filter(hasColleagueChanged),
    conflicts,
    mine: { ...latestValues, ...pick(seenValues, conflicts), ...changes },
    theirs: {
      ...latestValues,
      ...changes,
      ...Object.fromEntries(conflicts.map((key) => [key, latestValues[key]])),
    },
  };
}

/** Removes a photo's `base64`: the app sends image data there, but the server returns an address. */
const removePhotoData = (value: unknown) => toComparableText(value).replace(/("base64":)"[^"]+"/g, '$1');

export function hasSentValue(
  value: unknown,
  sent: unknown,
  photos: readonly string[],
  isSame = sameValue,
): boolean | undefined {
  const sentPhotos = photos.filter((url) => mentionsAnyFile(sent, [url]));
  const hasSameLength = [value].flat().length === [sent].flat().length;
  if (sentPhotos.length) return hasSameLength && sentPhotos.every((url) => mentionsAnyFile(value, [url]));
  return isSame(value, sent) || (removePhotoData(value) === removePhotoData(sent) ? undefined : false);
}
