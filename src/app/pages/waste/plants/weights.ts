import { sameId } from '@app/providers/compare';
import { parseAmount, sum } from '@app/ui/sums';
import type { UlbWaste } from './plants.records';

const LIQUID_CATEGORY_ID = 3;

export const isLiquid = (plant: { plnt_ctgry_id?: number } | undefined) =>
  sameId(plant?.plnt_ctgry_id, LIQUID_CATEGORY_ID);

const unitOf = (plant: { plnt_ctgry_id?: number } | undefined) => (isLiquid(plant) ? 'MLD' : "MT's");

export const formatWeight = (weight: number | undefined, plant?: { plnt_ctgry_id?: number }) =>
  `${weight || 0} ${unitOf(plant)}`;

/** Rounds a weight. `toFixed()` corrects floating-point errors, so that 1.005 becomes 1.01. */
const roundWeight = (weight: number, precision = 100) =>
  Math.round(Number((weight * precision).toFixed(6))) / precision;

/** Converts a weight such as "1,464.50" to a number. Any other text stays unchanged. */
export function parseWeight<T>(stored: T): T | number {
  const weight = Number(String(stored ?? '').replaceAll(',', ''));
  return Number.isNaN(weight) ? stored : weight;
}

/** Converts a weight to a number. Unlike `parseAmount()`, keeps `NaN`: wrong input must not count as 0. */
const toNumber = (weight: unknown) => (typeof weight === 'number' ? weight : parseAmount(weight));

/** Returns how much waste is left after a day. */
export const calculateWasteLeft = (previous: unknown, received: unknown, processed: unknown): number =>
  roundWeight(toNumber(previous) + toNumber(received) - toNumber(processed));

/** Returns how much waste was left before a day: the reverse of `calculateWasteLeft()`. */
export const calculatePreviousWaste = (left: unknown, received: unknown, processed: unknown): number =>
  0 - calculateWasteLeft(-toNumber(left), received, processed);

/** Returns how much waste is left, but at least 0: corrections of earlier days can make `left` negative. */
export const wasteLeftOrZero = (left: unknown): number => Math.max(0, parseAmount(left));

export function sumWeights(rows: readonly Partial<UlbWaste>[]) {
  const sumOf = (valueOf: (row: Partial<UlbWaste>) => unknown) => roundWeight(sum(rows.map(valueOf)), 1000);
  return {
    received: sumOf((row) => row.tdy_gnrtd_wt_ct),
    processed: sumOf((row) => row.tdy_prcsnd_wt_ct),
    left: sumOf((row) => wasteLeftOrZero(row.unprcsd_wt)),
  };
}
