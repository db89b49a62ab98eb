/** An amount may come as it is written: "11,53,416". Nothing, and what is no number, is 0. */
export const amountOf = (value: unknown): number => Number(String(value ?? '').replaceAll(',', '')) || 0;

/** Counts together; the server may send them as text, or not at all. */
export function sum(counts: readonly unknown[]): number {
  return counts.reduce<number>((all, count) => all + amountOf(count), 0);
}

/** A sum or a count for reading: 1,25,00,000. */
export function writtenSum(value: number | string | null | undefined, decimals = 2): string {
  const sum = amountOf(value);
  // The first sum written takes a cheap phone 50 ms: a screen that still waits for its figures does without.
  return sum ? sum.toLocaleString('en-IN', { maximumFractionDigits: decimals }) : '0';
}
