import type { WaterTestRow } from './water.records';

const within = (value: unknown, low: number, high: number) => Number(value) >= low && Number(value) <= high;

/** Whether water may be drunk; a value that is missing counts as 0. */
export const isNormal = ({ ph_vl_ct, chlrn_vl_ct }: Pick<WaterTestRow, 'ph_vl_ct' | 'chlrn_vl_ct'>) =>
  within(ph_vl_ct ?? 0, 6.5, 8.5) && within(chlrn_vl_ct ?? 0, 0.2, 4);
