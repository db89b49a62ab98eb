/** Converts an amount to a number. The server may send it with commas: "11,53,416". Anything unreadable counts as 0. */
export const amountOf = (value: unknown): number => Number(String(value ?? '').replaceAll(',', '')) || 0;

/** Adds up counts. The server may send them as texts, or leave some out. */
export function sum(counts: readonly unknown[]): number {
  return counts.reduce<number>((total, count) => total + amountOf(count), 0);
}

/** Formats a sum or a count the Indian way: 1,25,00,000. */
export function writtenSum(value: number | string | null | undefined, decimals = 2): string {
  const sum = amountOf(value);
  // On a cheap phone, the first `toLocaleString()` takes 50 ms. Screens whose figures are still 0 don't need it.
  return sum ? sum.toLocaleString('en-IN', { maximumFractionDigits: decimals }) : '0';
}
