import type { WaterTestRow } from './water.records';

type Measurements = Pick<WaterTestRow, 'ph_vl_ct' | 'chlrn_vl_ct'>;

const LIMITS = { ph_vl_ct: [6.5, 8.5], chlrn_vl_ct: [0.2, 4] } as const;

export function isWithinLimits(test: Measurements, key: keyof Measurements): boolean {
  const [low, high] = LIMITS[key];
  const measured = Number(test[key] ?? 0);
  return measured >= low && measured <= high;
}

/** Whether the water is safe to drink. */
export const hasNormalValues = (test: Measurements) =>
  isWithinLimits(test, 'ph_vl_ct') && isWithinLimits(test, 'chlrn_vl_ct');
