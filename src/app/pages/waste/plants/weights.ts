import { sameId } from '@app/providers/same';
import { parseAmount, sum } from '@app/ui/sums';
import type { UlbWaste } from './plants.records';

const LIQUID = 3;

export const isLiquid = (plant: { plnt_ctgry_id?: number } | undefined) =>
  sameId(plant?.plnt_ctgry_id, LIQUID);

const unitOf = (plant: { plnt_ctgry_id?: number } | undefined) => (isLiquid(plant) ? 'MLD' : "MT's");

export const written = (weight: number | undefined, plant?: { plnt_ctgry_id?: number }) =>
  `${weight || 0} ${unitOf(plant)}`;

/** Rounds a weight. `toFixed()` corrects floating-point errors, so that 1.005 becomes 1.01. */
const rounded = (weight: number, parts = 100) => Math.round(Number((weight * parts).toFixed(6))) / parts;

/** Converts a weight such as "1,464.50" to a number. Any other text stays unchanged. */
export function weightOf<T>(stored: T): T | number {
  const weight = Number(String(stored ?? '').replaceAll(',', ''));
  return Number.isNaN(weight) ? stored : weight;
}

/** Converts a weight to a number. Unlike `parseAmount()`, keeps `NaN`: wrong input must not count as 0. */
const worth = (weight: unknown) => (typeof weight === 'number' ? weight : parseAmount(weight));

/** Returns how much waste is left after a day. */
export const after = (previous: unknown, received: unknown, processed: unknown): number =>
  rounded(worth(previous) + worth(received) - worth(processed));

/** Returns how much waste was left before a day: the reverse of `after()`. */
export const beforeThat = (left: unknown, received: unknown, processed: unknown): number =>
  0 - after(-worth(left), received, processed);

/** Returns how much waste is left, but at least 0: corrections of earlier days can make `left` negative. */
export const lying = (left: unknown): number => Math.max(0, parseAmount(left));

export function together(rows: readonly Partial<UlbWaste>[]) {
  const total = (valueOf: (row: Partial<UlbWaste>) => unknown) => rounded(sum(rows.map(valueOf)), 1000);
  return {
    received: total((row) => row.tdy_gnrtd_wt_ct),
    processed: total((row) => row.tdy_prcsnd_wt_ct),
    left: total((row) => lying(row.unprcsd_wt)),
  };
}
