import { sameId } from '@app/providers/same';
import { amountOf, sum } from '@app/ui/sums';
import type { DayRecord, UlbWaste } from './plants.records';

const LIQUID = 3;

export const isLiquid = (plant: { plnt_ctgry_id?: number } | undefined) =>
  sameId(plant?.plnt_ctgry_id, LIQUID);

const unitOf = (plant: { plnt_ctgry_id?: number } | undefined) => (isLiquid(plant) ? 'MLD' : "MT's");

/** Formats a weight with its unit. It isn't rounded. */
export const written = (weight: number | undefined, plant?: { plnt_ctgry_id?: number }) =>
  `${weight || 0} ${unitOf(plant)}`;

/**
 * Rounds a weight, by default to two decimals. In floating-point numbers, 1.005 times 100 is slightly less than 100.5.
 * `toFixed()` corrects that, so that 1.005 becomes 1.01.
 */
const rounded = (weight: number, parts = 100) => Math.round(Number((weight * parts).toFixed(6))) / parts;

/** Converts a weight from the server, such as "1,464.50", to a number. A text that isn't a number stays unchanged. */
export function weightOf<T>(stored: T): T | number {
  const weight = Number(String(stored ?? '').replaceAll(',', ''));
  return Number.isNaN(weight) ? stored : weight;
}

/** Converts a weight to a number. Unlike in `amountOf()`, `NaN` stays `NaN`: wrong input must not count as 0. */
const worth = (weight: unknown) => (typeof weight === 'number' ? weight : amountOf(weight));

/** Returns how much waste is left, from what was left before, what was received and what was processed. */
export const after = (previous: unknown, received: unknown, processed: unknown): number =>
  rounded(worth(previous) + worth(received) - worth(processed));

/**
 * The reverse of `after()`: returns how much waste there was before, from what is left now. The minus signs make it
 * round halves down, because `after()` has rounded them up.
 */
export const beforeThat = (left: unknown, received: unknown, processed: unknown): number =>
  0 - after(-worth(left), received, processed);

/** Returns how much waste is left, but at least 0: after a correction of an earlier day, `left` may be negative. */
export const lying = (left: unknown): number => Math.max(0, amountOf(left));

type DayWeights = Partial<Pick<DayRecord, 'gnrtd_wt' | 'prcsnd_wt'>>;

/**
 * Returns how much waste from earlier days a plant has processed today as other kinds of waste. Example: of the other
 * kinds, it has received 2 and processed 5, so 3 were from earlier days. `all`: today's weights of all kinds together.
 * `own`: those of the kind that the user has chosen.
 */
export function takenByOthers(all: DayWeights = {}, own: DayWeights = {}): number {
  // The weight of all other kinds together. If `all` is older than `own`, it would be negative: then it counts as 0.
  const others = (weight: keyof DayWeights) => lying(after(all[weight], 0, own[weight]));
  return lying(after(0, others('prcsnd_wt'), others('gnrtd_wt')));
}

/** Adds up the weights of several towns or plants. */
export function together(rows: readonly Partial<UlbWaste>[]) {
  const total = (valueOf: (row: Partial<UlbWaste>) => unknown) => rounded(sum(rows.map(valueOf)), 1000);
  return {
    received: total((row) => row.tdy_gnrtd_wt_ct),
    processed: total((row) => row.tdy_prcsnd_wt_ct),
    left: total((row) => lying(row.unprcsd_wt)),
  };
}
