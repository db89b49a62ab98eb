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

const rounded = (weight: number, parts = 100) => Math.round(weight * parts) / parts;

/** A weight after some was received and some processed. */
export const after = (previous: unknown, received: unknown, processed: unknown): number =>
  rounded(Number(previous ?? 0) + Number(received ?? 0) - Number(processed ?? 0));

/** What lies there: a correction of an earlier day may leave less than nothing. */
export const lying = (left: unknown): number => Math.max(0, amountOf(left));

/** What is left after a day. */
export const balance = (previous: unknown, received: unknown, processed: unknown): number =>
  Math.max(0, after(lying(previous), received, processed));

type DayWeights = Partial<Pick<DayRecord, 'gnrtd_wt' | 'prcsnd_wt'>>;

/** What other kinds of waste have taken of what lay there: more was processed of them that day than came in. */
export function takenByOthers(all: DayWeights = {}, its: DayWeights = {}): number {
  // What is known of all together may be older, and lack its own.
  const others = (weight: keyof DayWeights) => lying(after(all[weight], 0, its[weight]));
  return lying(after(0, others('prcsnd_wt'), others('gnrtd_wt')));
}

/** Whether more was processed than there was. */
export const isTooMuch = (previous: unknown, received: unknown, processed: unknown): boolean =>
  after(lying(previous), received, processed) < 0;

/** The weights of several towns or plants together. */
export function together(rows: readonly Partial<UlbWaste>[]) {
  const total = (weightOf: (row: Partial<UlbWaste>) => unknown) => rounded(sum(rows.map(weightOf)), 1000);
  return {
    received: total((row) => row.tdy_gnrtd_wt_ct),
    processed: total((row) => row.tdy_prcsnd_wt_ct),
    left: total((row) => lying(row.unprcsd_wt)),
  };
}
