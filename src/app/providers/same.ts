/** Whether two ids or 0/1 flags are equal. The server sends both as numbers or as texts: 1 equals "1". */
export function sameId(a: unknown, b: unknown): boolean {
  return a != null && b != null && a !== '' && String(a) === String(b);
}

/** Whether a 0/1 flag is 1, as a number or as text. */
export function isSet(mark: unknown): boolean {
  return sameId(mark, 1);
}

/** Numbers count as equal if they differ by less than this: the server rounds locations to six decimals. */
const TOLERANCE = 1e-6;

/**
 * A value as text, for comparisons. Ignores spaces around it, and treats null as an empty text, also inside a record.
 */
export const textOf = (value: unknown) =>
  typeof value === 'object' && value
    ? JSON.stringify(value, (_, inner) => (inner === null ? '' : inner))
    : `${value ?? ''}`.trim();

/** Whether two values look the same to the user. Numbers are compared as such: "4.50" equals 4.5. */
export function sameValue(a: unknown, b: unknown): boolean {
  const [one, other] = [textOf(a), textOf(b)];
  const mayBeNumbers = one && other && typeof a !== 'object' && typeof b !== 'object';
  return one === other || (!!mayBeNumbers && Math.abs(Number(a) - Number(b)) < TOLERANCE);
}

/** Returns a URL without its host, to compare it with others: only some of the server's lists include the host. */
export const withoutHost = (address: string) => address.replace(/^(https?:\/\/[^/]*)?\//, '');

/** Whether a record contains the address of one of these files or folders, in any of its fields. */
export function namesAny(record: unknown, addresses: readonly string[]) {
  const text = JSON.stringify(record) ?? '';
  return addresses.some((address) => {
    const path = (withoutHost(address) || address).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
    // Find only whole file names: a record with "7.jpg.bak" doesn't contain "7.jpg".
    const end = path.endsWith('/') ? '' : '(?![\\p{L}\\p{N}_.%-])';
    return !!path && new RegExp(`(?<![\\p{L}\\p{N}_.%-])${path}${end}`, 'u').test(text);
  });
}
