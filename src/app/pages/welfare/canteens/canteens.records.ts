import type { Mark } from '@app/providers/api-service/session.records';

export interface CanteenCounts {
  ttl_lctn_ct?: number;
  ttl_cmp_lctn_ct?: number;
  ttl_pndn_lctn_ct?: number;
}

/** A canteen's site. */
export interface CanteenLocation {
  lctn_id: number;
  /** name and code */
  lctn_nm: string;
  lctn_cd: string;
  svm_nm: string;
  ulb_nm: string;
  /** name of its stage, and since when it is assigned */
  sts_nm: string;
  asgn_dt?: string;
  wrk_ctgr_id: number;
  wrk_sts_id: number;
  lctn_wrk_ctgry_id: number;
  /** whether photos and the date of completion may be sent, and whether it may go on to its next stage */
  edit_in?: Mark;
  frd_in?: Mark;
  /** photos of its outside and inside */
  imge_url_tx?: string | null;
  imge2_url_tx?: string | null;
  /** when it will be ready, by when it has to be, when its stage began */
  est_end_dt?: string;
  tgt_dt?: string | null;
  strt_dt?: string | null;
  /** what the next stage is, and what its date says */
  dscn_tx?: string;
  info_txt?: string;
  /** a notice above the list, with the first of its rows */
  msg_txt?: string;
  shw_msg_in?: Mark;
}

/** Outside and inside at the same time. */
export interface PhotoPair {
  imge_url_tx: string;
  imge2_url_tx: string;
  img_ts: string;
}

/** A stage that a site was in, is in, or will be. */
export interface CanteenStage {
  wrk_sts_id: number;
  crnt_wrk_sts_id: number;
  sts_nm: string;
  strt_dt?: string | null;
  end_dt?: string | null;
  /** the days on which photos were taken, `DD-MM-YYYY` */
  attachments?: { img_dt: string | null; images: PhotoPair[] | null }[] | null;
}
