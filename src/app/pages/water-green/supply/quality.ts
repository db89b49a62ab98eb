import type { WaterTestRow } from './water.records';

type Values = Pick<WaterTestRow, 'ph_vl_ct' | 'chlrn_vl_ct'>;

const BOUNDS = { ph_vl_ct: [6.5, 8.5], chlrn_vl_ct: [0.2, 4] } as const;

/** Whether a value lies within its bounds; one that is missing counts as 0. */
export function isWithin(test: Values, value: keyof Values): boolean {
  const [low, high] = BOUNDS[value];
  const measured = Number(test[value] ?? 0);
  return measured >= low && measured <= high;
}

/** Whether water may be drunk. */
export const isNormal = (test: Values) => isWithin(test, 'ph_vl_ct') && isWithin(test, 'chlrn_vl_ct');
