/** Converts an amount such as "11,53,416" to a number. Anything unreadable counts as 0. */
export const parseAmount = (value: unknown): number => Number(String(value ?? '').replaceAll(',', '')) || 0;

export function sum(counts: readonly unknown[]): number {
  return counts.reduce<number>((total, count) => total + parseAmount(count), 0);
}

/** Formats a number the Indian way: 1,25,00,000. */
export function formatNumber(value: number | string | null | undefined, decimals = 2): string {
  const sum = parseAmount(value);
  // The first `toLocaleString()` takes 50 ms on a cheap phone. So skip it for 0.
  return sum ? sum.toLocaleString('en-IN', { maximumFractionDigits: decimals }) : '0';
}
