/** A sum or a count for reading: 1,25,00,000. Nothing, and what is no number, is 0. */
export function writtenSum(value: number | string | null | undefined, decimals = 2): string {
  return (Number(value) || 0).toLocaleString('en-IN', { maximumFractionDigits: decimals });
}
