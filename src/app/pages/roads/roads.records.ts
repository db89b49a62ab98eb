import type { Flag } from '@app/providers/api-service/session.records';
import { isFlagSet } from '@app/providers/compare';
import type { Town } from '@app/town/area-figures/area.records';

/** The town and the secretariat whose roads a screen shows. */
export interface RoadArea {
  ulb?: Town;
  svm?: { svm_id?: number; svm_nm?: string };
}

/** Work on a road: a repair, or a larger project (a capital work). */
export interface RoadWork {
  wrk_id: number;
  wrk_nm: string;
  /** status of the work */
  pthle_sts_nm?: string;
  /** number of assets or potholes */
  pt_ct?: number;
  /** day of creation */
  date?: string;
  cptl_wrk_in?: Flag;
}

/** Returns `capital 12` for capital work 12, since a repair may also have the id 12. */
export const prefixCapitalWorkId = (id: unknown, { cptl_wrk_in }: { cptl_wrk_in?: unknown }) =>
  id != null && isFlagSet(cptl_wrk_in) ? `capital ${id}` : id;

export const getRoadSearchTexts = ({ rd_nm, rd_typ_nm }: { rd_nm?: string; rd_typ_nm?: string }) => [
  rd_nm,
  rd_typ_nm,
];
export const getWorkSearchTexts = ({ wrk_id, wrk_nm, pthle_sts_nm }: RoadWork) => [
  wrk_id,
  wrk_nm,
  pthle_sts_nm,
];
