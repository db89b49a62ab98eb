/** Counts together; the server may send them as text, or not at all. */
export function sum(...counts: readonly unknown[]): number {
  return counts.reduce<number>((all, count) => all + (Number(count) || 0), 0);
}
