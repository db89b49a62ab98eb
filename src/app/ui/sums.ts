/** Counts together; the server may send them as text, or not at all. */
export function sum(counts: readonly unknown[]): number {
  return counts.reduce<number>((all, count) => all + (Number(count) || 0), 0);
}

/** A sum or a count for reading: 1,25,00,000. Nothing, and what is no number, is 0. */
export function writtenSum(value: number | string | null | undefined, decimals = 2): string {
  const sum = Number(value);
  // The first sum written takes a cheap phone 50 ms: a screen that still waits for its figures does without.
  return sum ? sum.toLocaleString('en-IN', { maximumFractionDigits: decimals }) : '0';
}
