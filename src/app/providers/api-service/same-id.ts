/** Ids and 0/1 marks come as numbers or as their digits: 1 and "1" are the same. */
export function sameId(a: unknown, b: unknown): boolean {
  return a != null && b != null && a !== '' && String(a) === String(b);
}

/** Whether a 0/1 mark is set. */
export function isSet(mark: unknown): boolean {
  return sameId(mark, 1);
}
