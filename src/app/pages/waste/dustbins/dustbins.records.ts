import type { Mark } from '@app/providers/api-service/session.records';

/** The location of a dustbin. The bin may have been removed since. */
export interface DustbinLocation {
  dstn_lctn_id: number;
  lctn_nm: string;
  /** date of creation, formatted for the user */
  formatted_date: string;
  /** photos of the bin: long view and short view */
  lng_img_url_tx?: string | null;
  shrt_img_url_tx?: string | null;
  /** 1: the bin was removed, 2: a user has reported that it is still there. The second key has the same in words */
  dst_bn_rmv_in?: Mark | 2 | null;
  dst_bn_rmv_in_status?: string;
  /** photos of the location after the bin was removed, and the date of the last report */
  bn_rmve_ln_url_tx?: string | null;
  bn_rmv_shrt_url_tx?: string | null;
  updt_dt?: string | null;
}
