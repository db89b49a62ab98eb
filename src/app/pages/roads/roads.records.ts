import type { Town } from '@app/town/area-figures/area.records';

/** Whose roads a screen shows: what the one before it has chosen. */
export interface RoadsOf {
  ulb?: Town;
  svm?: { svm_id?: number; svm_nm?: string };
}
