import { sameId } from '@app/providers/same';
import { amountOf, sum } from '@app/ui/sums';
import type { DayRecord, UlbWaste } from './plants.records';

const LIQUID = 3;

export const isLiquid = (plant: { plnt_ctgry_id?: number } | undefined) =>
  sameId(plant?.plnt_ctgry_id, LIQUID);

/** What a plant's weights are in. */
const unitOf = (plant: { plnt_ctgry_id?: number } | undefined) => (isLiquid(plant) ? 'MLD' : "MT's");

/** A weight as the server sent it, with its unit. */
export const written = (weight: number | undefined, plant?: { plnt_ctgry_id?: number }) =>
  `${weight || 0} ${unitOf(plant)}`;

/** 1.005 times 100 is a little less than 100.5 here: that goes up all the same. */
const rounded = (weight: number, parts = 100) => Math.round(Number((weight * parts).toFixed(6))) / parts;

/** A weight as the server has it: "1,464.50" is one, and what is none stays as it stands. */
export function weightOf<T>(stored: T): T | number {
  const weight = Number(String(stored ?? '').replaceAll(',', ''));
  return Number.isNaN(weight) ? stored : weight;
}

/** A number that was typed wrong stays none. */
const worth = (weight: unknown) => (typeof weight === 'number' ? weight : amountOf(weight));

/** A weight after some was received and some processed. */
export const after = (previous: unknown, received: unknown, processed: unknown): number =>
  rounded(worth(previous) + worth(received) - worth(processed));

/** What lay there before that: half a hundredth has gone up in what is left, and goes down here. */
export const beforeThat = (left: unknown, received: unknown, processed: unknown): number =>
  0 - after(-worth(left), received, processed);

/** What lies there: a correction of an earlier day may leave less than nothing. */
export const lying = (left: unknown): number => Math.max(0, amountOf(left));

type DayWeights = Partial<Pick<DayRecord, 'gnrtd_wt' | 'prcsnd_wt'>>;

/** What other kinds of waste have taken of what lay there: more was processed of them that day than came in. */
export function takenByOthers(all: DayWeights = {}, its: DayWeights = {}): number {
  // What is known of all together may be older, and lack its own.
  const others = (weight: keyof DayWeights) => lying(after(all[weight], 0, its[weight]));
  return lying(after(0, others('prcsnd_wt'), others('gnrtd_wt')));
}

/** The weights of several towns or plants together. */
export function together(rows: readonly Partial<UlbWaste>[]) {
  const total = (weightOf: (row: Partial<UlbWaste>) => unknown) => rounded(sum(rows.map(weightOf)), 1000);
  return {
    received: total((row) => row.tdy_gnrtd_wt_ct),
    processed: total((row) => row.tdy_prcsnd_wt_ct),
    left: total((row) => lying(row.unprcsd_wt)),
  };
}
