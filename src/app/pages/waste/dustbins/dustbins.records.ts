import type { Mark } from '@app/providers/api-service/session.records';

/** A dustbin's location. The bin may have been removed. */
export interface DustbinLocation {
  dstn_lctn_id: number;
  lctn_nm: string;
  /** date of creation, formatted */
  formatted_date: string;
  lng_img_url_tx?: string | null;
  shrt_img_url_tx?: string | null;
  /** 1: removed, 2: reported as not removed. The second key says the same in words */
  dst_bn_rmv_in?: Mark | 2 | null;
  dst_bn_rmv_in_status?: string;
  /** photos after the removal, and the date of the last report */
  bn_rmve_ln_url_tx?: string | null;
  bn_rmv_shrt_url_tx?: string | null;
  updt_dt?: string | null;
}
