import type { Mark } from '@app/providers/api-service/session.records';
import { isSet } from '@app/providers/same';
import type { Town } from '@app/town/area-figures/area.records';

/** Whose roads a screen shows: what the one before it has chosen. */
export interface RoadsOf {
  ulb?: Town;
  svm?: { svm_id?: number; svm_nm?: string };
}

/** A repair, or a capital work. */
export interface RoadWork {
  wrk_id: number;
  /** name */
  wrk_nm: string;
  /** status */
  pthle_sts_nm?: string;
  /** how many assets or potholes */
  pt_ct?: number;
  /** day of creation, ready to be shown */
  date?: string;
  /** whether it is a capital work */
  cptl_wrk_in?: Mark;
}

/** An id in a list that also has capital works: those are counted for themselves. */
export const idAmongWorks = (id: unknown, { cptl_wrk_in }: { cptl_wrk_in?: unknown }) =>
  id != null && isSet(cptl_wrk_in) ? `capital ${id}` : id;

/** What roads and works are searched by. */
export const textsOfRoad = ({ rd_nm, rd_typ_nm }: { rd_nm?: string; rd_typ_nm?: string }) => [
  rd_nm,
  rd_typ_nm,
];
export const textsOfWork = ({ wrk_id, wrk_nm, pthle_sts_nm }: RoadWork) => [wrk_id, wrk_nm, pthle_sts_nm];
