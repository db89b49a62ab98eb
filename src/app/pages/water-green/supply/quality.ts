import type { WaterTestRow } from './water.records';

type Values = Pick<WaterTestRow, 'ph_vl_ct' | 'chlrn_vl_ct'>;

const LIMITS = { ph_vl_ct: [6.5, 8.5], chlrn_vl_ct: [0.2, 4] } as const;

export function isWithin(test: Values, value: keyof Values): boolean {
  const [low, high] = LIMITS[value];
  const measured = Number(test[value] ?? 0);
  return measured >= low && measured <= high;
}

/** Whether the water is safe to drink. */
export const isNormal = (test: Values) => isWithin(test, 'ph_vl_ct') && isWithin(test, 'chlrn_vl_ct');
