import type { Flag } from '@app/providers/api-service/session.records';

/** A dustbin's location. The bin may have been removed. */
export interface DustbinLocation {
  dstn_lctn_id: number;
  lctn_nm: string;
  /** when the bin was added */
  formatted_date: string;
  lng_img_url_tx?: string | null;
  shrt_img_url_tx?: string | null;
  /** 1: removed, 2: reported as not removed */
  dst_bn_rmv_in?: Flag | 2 | null;
  dst_bn_rmv_in_status?: string;
  /** photos after the removal */
  bn_rmve_ln_url_tx?: string | null;
  bn_rmv_shrt_url_tx?: string | null;
  /** date of the last report */
  updt_dt?: string | null;
}
