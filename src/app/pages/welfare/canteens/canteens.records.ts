import type { Mark } from '@app/providers/api-service/session.records';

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
  /** whether the user can send updates (`edit`), or move the site to its next stage (`frd`) */
  edit_in?: Mark;
  frd_in?: Mark;
  /** photos: outside, inside */
  imge_url_tx?: string | null;
  imge2_url_tx?: string | null;
  /** dates: estimated completion, deadline, start of the stage */
  est_end_dt?: string;
  tgt_dt?: string | null;
  strt_dt?: string | null;
  /** texts in the form for the next stage: explanation, label of the date field */
  dscn_tx?: string;
  info_txt?: string;
  /** text above the list, and whether to show it; only read from the first row */
  msg_txt?: string;
  shw_msg_in?: Mark;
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
