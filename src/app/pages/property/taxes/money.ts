import { amountOf } from '@app/ui/sums';

const UNITS = [
  { unit: 'Cr', of: 10_000_000 },
  { unit: 'L', of: 100_000 },
  { unit: 'K', of: 1000 },
];

/** Amounts for a chart, in the largest unit that leaves none of the larger ones below 1: 25L. */
export function scaled(amounts: readonly (number | string | null | undefined)[]) {
  const most = Math.max(...amounts.map((it) => amountOf(it)));
  const { unit, of } = UNITS.find((it) => most >= it.of) ?? { unit: '', of: 1 };
  const values = amounts.map((it) => (it == null ? null : Math.round((amountOf(it) / of) * 10) / 10));
  return { unit, values };
}
