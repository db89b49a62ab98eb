import type { Mark } from '@app/providers/api-service/session.records';

/** A place where a dustbin stands, or stood. */
export interface DustbinLocation {
  dstn_lctn_id: number;
  /** name of the place */
  lctn_nm: string;
  /** when it was recorded, ready to be shown */
  formatted_date: string;
  /** photos from afar and from near */
  lng_img_url_tx?: string | null;
  shrt_img_url_tx?: string | null;
  /** whether the bin was removed, 2 after the answer that it wasn't, and the same in words */
  dst_bn_rmv_in?: Mark | 2 | null;
  dst_bn_rmv_in_status?: string;
  /** photos of the place without it, and their day */
  bn_rmve_ln_url_tx?: string | null;
  bn_rmv_shrt_url_tx?: string | null;
  updt_dt?: string | null;
}
