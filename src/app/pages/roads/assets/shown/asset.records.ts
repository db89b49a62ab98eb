import type { RoadWork } from '@app/pages/roads/roads.records';
import type { Mark } from '@app/providers/api-service/session.records';

/** With figures, and whatever else one kind of asset has of its own. */
export type Row = Record<string, unknown>;

export interface Road extends Row {
  rd_id: number;
  /** name */
  rd_nm: string;
  /** type */
  rd_typ_nm?: string;
  /** whether works on it are approved */
  wrk_aprvd_in?: Mark;
  /** houses that are connected */
  count?: number;
}

export const kindOf = ({ rd_typ_nm }: Partial<Road>, word = 'Road') =>
  rd_typ_nm ? `${rd_typ_nm} ${word}` : undefined;

export interface Work extends Row, RoadWork {
  /** 9: waits for its last photos, 10: done */
  wrk_sts_id?: Mark;
  rd_id: number;
  rd_nm?: string;
  /** houses that are connected */
  count?: number;
  infra_rpr_wrk_id?: number;
  /** photos from afar and from near, before and after */
  intl_lng_img_url_tx?: string;
  intl_shrt_img_url_tx?: string;
  fnl_lng_img_url_tx?: string;
  fnl_shrt_img_url_tx?: string;
}

export interface Asset extends Row {
  /** whether it is a capital work */
  cptl_wrk_in?: Mark;
  rd_nm?: string;
  /** status of its repair */
  pthle_sts_nm?: string;
  wrk_aprvd_in?: Mark;
  /** who recorded it, and when, ready to be shown */
  fst_nm?: string;
  i_ts?: string;
}

/** One step of a work, or a comment on it. */
export interface WorkStep {
  /** heading */
  ky_nm?: string;
  /** stage before and after */
  prvsname?: string;
  crntname?: string;
  /** a photo */
  atcht_url_tx?: string;
  /** description */
  lng_dscn_tx?: string;
  /** who, and when, ready to be shown */
  fst_nm?: string;
  chng_dt?: string;
}
