import type { RoadWork } from '@app/pages/roads/roads.records';
import type { Mark } from '@app/providers/api-service/session.records';

/** A road of a secretariat; one that is surveyed has figures. */
export interface SurveyRoad {
  rd_id: number;
  /** name */
  rd_nm: string;
  /** type */
  rd_typ_nm?: string;
  /** whom it belongs to */
  rd_blng?: string;
  /** length in km */
  rd_lngth_ct?: number;
  svm_id?: number;
  svm_nm?: string;
  ulb_id?: number;
  /** 1: all its potholes are declared, and works may begin */
  wrk_aprvd_in?: Mark;
  /** when its potholes were certified, ready to be shown */
  crtfyts?: string | null;
  /** potholes, and those that are repaired, under way and rejected */
  pthle_ct?: number;
  cmp_ct?: number;
  pnd_ct?: number;
  rjct_ct?: number;
  /** of all its potholes, in cubic metres */
  vol?: number;
}

/** Roads of one type. */
export interface RoadTypeCount {
  rd_typ_id: number;
  rd_typ_nm: string;
  rd_ct?: number;
}

/** What the pothole screen is opened with: a road, a work, or both. */
export type SurveyRow = Partial<SurveyRoad & RoadWork>;

/** Certifying sends it back as it came. */
export interface CertifiedPothole {
  pthle_id?: number;
  crtfy_in?: Mark | null;
  crtfy_ts?: string | null;
}

export interface PotholeRecord {
  pthle_id: number;
  /** 1 approved, 0 rejected, null not reviewed yet */
  aprve_in: Mark | null;
  /** 1: deleted */
  d_in?: Mark;
  /** status */
  pthle_sts_nm?: string;
  /** length, width and depth in metres */
  pthle_lngth_ct?: number;
  pthle_wdth_ct?: number;
  pthle_dpth_ct?: number;
  /** who declared it, and when */
  fst_nm?: string;
  pi_ts?: string;
  lat?: number;
  lng?: number;
  /** photos as it was found, from afar and from near */
  intl_lng_img_url_tx?: string | null;
  intl_shrt_img_url_tx?: string | null;
  intl_img_upld_ts?: string | null;
  /** photos of the repair; some have a single one */
  fnl_img_url_tx?: string | null;
  fnl_lng_img_url_tx?: string | null;
  fnl_shrt_img_url_tx?: string | null;
  fnl_img_upld_ts?: string | null;
}

/** A new pothole as it is declared. */
export interface PotholeDeclaration extends Pick<
  PotholeRecord,
  'pthle_lngth_ct' | 'pthle_wdth_ct' | 'pthle_dpth_ct' | 'lat' | 'lng'
> {
  rd_id?: number;
  ulb_id?: number;
  svm_id?: number;
  /** photos from afar and from near */
  lng_vw_img_txt: string;
  shrt_vw_img_txt: string;
}
