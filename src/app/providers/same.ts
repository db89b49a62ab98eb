/** Ids and 0/1 marks come as numbers or as their digits: 1 and "1" are the same. */
export function sameId(a: unknown, b: unknown): boolean {
  return a != null && b != null && a !== '' && String(a) === String(b);
}

/** Whether a 0/1 mark is set. */
export function isSet(mark: unknown): boolean {
  return sameId(mark, 1);
}

/** A place is kept with six decimals, whatever a phone knows of it. */
const DECIMALS = 1e-6;

/** A value as people read it: without blanks around it, nothing as an empty text, also within. */
export const textOf = (value: unknown) =>
  typeof value === 'object' && value
    ? JSON.stringify(value, (_, its) => (its === null ? '' : its))
    : `${value ?? ''}`.trim();

/** Whether two values are the same to people, numbers by what they count. */
export function sameValue(a: unknown, b: unknown): boolean {
  const [one, other] = [textOf(a), textOf(b)];
  const mayCount = one && other && typeof a !== 'object' && typeof b !== 'object';
  return one === other || (!!mayCount && Math.abs(Number(a) - Number(b)) < DECIMALS);
}

/** An address without its host: one list names that, the next one doesn't. */
export const withoutHost = (address: string) => address.replace(/^(https?:\/\/[^/]*)?\//, '');

/** Whether a record names one of these files or folders, in whatever field. */
export function namesAny(record: unknown, addresses: readonly string[]) {
  const text = JSON.stringify(record) ?? '';
  return addresses.some((address) => {
    const path = (withoutHost(address) || address).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
    // "7.jpg" isn't "17.jpg".
    const end = path.endsWith('/') ? '' : '(?![\\p{L}\\p{N}_.%-])';
    return !!path && new RegExp(`(?<![\\p{L}\\p{N}_.%-])${path}${end}`, 'u').test(text);
  });
}
