import type { Flag } from '@app/providers/api-service/session.records';

export interface CanteenCounts {
  ttl_lctn_ct?: number;
  ttl_cmp_lctn_ct?: number;
  ttl_pndn_lctn_ct?: number;
}

/** A site where a canteen is built. */
export interface CanteenLocation {
  lctn_id: number;
  lctn_nm: string;
  lctn_cd: string;
  svm_nm: string;
  ulb_nm: string;
  sts_nm: string;
  /** since when the site is assigned to the user */
  asgn_dt?: string;
  wrk_ctgr_id: number;
  wrk_sts_id: number;
  lctn_wrk_ctgry_id: number;
  /** whether the user can send updates about the site */
  edit_in?: Flag;
  /** whether the user can move the site to its next stage */
  frd_in?: Flag;
  /** photo of the outside */
  imge_url_tx?: string | null;
  /** photo of the inside */
  imge2_url_tx?: string | null;
  /** estimated day of completion */
  est_end_dt?: string;
  /** when the site has to be ready */
  tgt_dt?: string | null;
  strt_dt?: string | null;
  /** explanation in the form for the next stage */
  dscn_tx?: string;
  /** label of the date in the form for the next stage */
  info_txt?: string;
  /** text above the list; only the first row's text is shown */
  msg_txt?: string;
  /** whether to show the text above the list */
  shw_msg_in?: Flag;
}

/** Two photos of a site: outside and inside. */
export interface PhotoPair {
  imge_url_tx: string;
  imge2_url_tx: string;
  img_ts: string;
}

/** A past, current or future stage of a site. */
export interface CanteenStage {
  wrk_sts_id: number;
  crnt_wrk_sts_id: number;
  sts_nm: string;
  strt_dt?: string | null;
  end_dt?: string | null;
  /** photos by day, such as `24-12-2026` */
  attachments?: { img_dt: string | null; images: PhotoPair[] | null }[] | null;
}
