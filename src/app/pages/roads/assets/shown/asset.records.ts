import type { RoadWork } from '@app/pages/roads/roads.records';
import type { Flag } from '@app/providers/api-service/session.records';

/** A row from the server. Its keys depend on the kind of asset. */
export type ServerRow = Record<string, unknown>;

export interface Road extends ServerRow {
  rd_id: number;
  rd_nm: string;
  rd_typ_nm?: string;
  /** whether repairs of the road are approved */
  wrk_aprvd_in?: Flag;
  /** number of houses connected to the road */
  count?: number;
}

export const describeRoadType = ({ rd_typ_nm }: Partial<Road>, suffix = 'Road') =>
  rd_typ_nm ? `${rd_typ_nm} ${suffix}` : undefined;

export interface Work extends ServerRow, RoadWork {
  /** status 9: the work waits for its final photos; 10: finished */
  wrk_sts_id?: Flag;
  rd_id: number;
  rd_nm?: string;
  count?: number;
  infra_rpr_wrk_id?: number;
  /** photos before (`intl`) and after the work (`fnl`), from a distance (`lng`) and close up (`shrt`) */
  intl_lng_img_url_tx?: string;
  intl_shrt_img_url_tx?: string;
  fnl_lng_img_url_tx?: string;
  fnl_shrt_img_url_tx?: string;
}

export interface Asset extends ServerRow {
  cptl_wrk_in?: Flag;
  rd_nm?: string;
  /** status of the asset's repair */
  pthle_sts_nm?: string;
  wrk_aprvd_in?: Flag;
  /** who recorded the asset */
  fst_nm?: string;
  /** when the asset was recorded */
  i_ts?: string;
}

/** An entry in a work's timeline: a step or a comment. */
export interface WorkStep {
  /** heading */
  ky_nm?: string;
  /** status before this step */
  prvsname?: string;
  /** status after this step */
  crntname?: string;
  atcht_url_tx?: string;
  /** description of the step, or text of the comment */
  lng_dscn_tx?: string;
  fst_nm?: string;
  chng_dt?: string;
}
