import { parseAmount } from '@app/ui/sums';

const UNITS = [
  { unit: 'Cr', size: 10_000_000 },
  { unit: 'L', size: 100_000 },
  { unit: 'K', size: 1000 },
];

/**
 * Converts a chart's amounts to crores, lakhs or thousands, depending on the highest one. Example: 2,500,000 becomes 25
 * (L).
 */
export function scaleAmounts(amounts: readonly (number | string | null | undefined)[]) {
  const highest = Math.max(...amounts.map((it) => parseAmount(it)));
  const { unit, size } = UNITS.find((it) => highest >= it.size) ?? { unit: '', size: 1 };
  const values = amounts.map((it) => (it == null ? null : Math.round((parseAmount(it) / size) * 10) / 10));
  return { unit, values };
}
