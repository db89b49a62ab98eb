/** Whether two ids or 0/1 flags are equal. The server sends them as numbers or as texts. */
export function sameId(a: unknown, b: unknown): boolean {
  return a != null && b != null && a !== '' && String(a) === String(b);
}

export function isFlagSet(flag: unknown): boolean {
  return sameId(flag, 1);
}

/** The server rounds locations to six decimals, so smaller differences don't count. */
const ROUNDING_TOLERANCE = 1e-6;

/** A value as text, for comparisons. `null` counts as an empty text. */
export const toComparableText = (value: unknown) =>
  typeof value === 'object' && value
    ? JSON.stringify(value, (_, inner) => (inner === null ? '' : inner))
    : `${value ?? ''}`.trim();

/** Whether two values look the same to the user, such as "4.50" and 4.5. */
export function sameValue(a: unknown, b: unknown): boolean {
  const [one, other] = [toComparableText(a), toComparableText(b)];
  const mayBeNumbers = one && other && typeof a !== 'object' && typeof b !== 'object';
  return one === other || (!!mayBeNumbers && Math.abs(Number(a) - Number(b)) < ROUNDING_TOLERANCE);
}

/** Compare URLs without the host: some of the server's lists leave it out. */
const withoutHost = (address: string) => address.replace(/^(https?:\/\/[^/]*)?\//, '');

/**
 * Reduces the texts of a record to their first letters and digits, to compare them: the server may escape, capitalise or
 * cut what it stores. Texts without letters, such as dates, stay.
 */
export const simplifyTexts = <T>(record: T): T =>
  JSON.parse(JSON.stringify(record), (_, value) => {
    if (typeof value !== 'string') return value;
    const text = value.replace(/&#?\w+;|[&<>"']/g, '');
    if (!/\p{L}/u.test(text)) return text;
    return withoutHost(text.toLowerCase())
      .replace(/[^\p{L}\p{M}\p{N}]/gu, '')
      .slice(0, 30);
  });

/** Whether a record mentions one of these files or folders. */
export function mentionsAnyFile(record: unknown, addresses: readonly string[]) {
  const text = JSON.stringify(record) ?? '';
  return addresses.some((address) => {
    const path = (withoutHost(address) || address).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
    // Only match whole file names: "7.jpg.bak" isn't "7.jpg".
    const end = path.endsWith('/') ? '' : '(?![\\p{L}\\p{N}_.%-])';
    return !!path && new RegExp(`(?<![\\p{L}\\p{N}_.%-])${path}${end}`, 'u').test(text);
  });
}
