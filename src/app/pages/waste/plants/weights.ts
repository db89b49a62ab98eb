import { sameId } from '@app/providers/same';
import { sum } from '@app/ui/sums';
import type { UlbWaste } from './plants.records';

const LIQUID = 3;

export const isLiquid = (plant: { plnt_ctgry_id?: number } | undefined) =>
  sameId(plant?.plnt_ctgry_id, LIQUID);

/** What a plant's weights are in. */
export const unitOf = (plant: { plnt_ctgry_id?: number } | undefined) => (isLiquid(plant) ? 'MLD' : "MT's");

const rounded = (weight: number, parts = 100) => Math.round(weight * parts) / parts;

/** A weight after some was received and some processed. */
export const after = (previous: unknown, received: unknown, processed: unknown): number =>
  rounded(Number(previous ?? 0) + Number(received ?? 0) - Number(processed ?? 0));

/** What is left after a day; never below 0. */
export const balance = (...weights: Parameters<typeof after>): number => Math.max(0, after(...weights));

/** Whether more was processed than there was. */
export const isTooMuch = (...weights: Parameters<typeof after>): boolean => after(...weights) < 0;

/** The weights of several towns or plants together. */
export function together(rows: readonly Partial<UlbWaste>[]) {
  const total = (key: 'tdy_gnrtd_wt_ct' | 'tdy_prcsnd_wt_ct' | 'unprcsd_wt') =>
    rounded(sum(rows.map((row) => row[key])), 1000);
  return {
    received: total('tdy_gnrtd_wt_ct'),
    processed: total('tdy_prcsnd_wt_ct'),
    left: total('unprcsd_wt'),
  };
}
