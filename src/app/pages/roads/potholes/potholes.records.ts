import type { RoadWork } from '@app/pages/roads/roads.records';
import type { Mark } from '@app/providers/api-service/session.records';

/** A road of a secretariat. Only a surveyed road has figures. */
export interface SurveyRoad {
  rd_id: number;
  rd_nm: string;
  rd_typ_nm?: string;
  /** owner of the road */
  rd_blng?: string;
  /** length in km */
  rd_lngth_ct?: number;
  svm_id?: number;
  svm_nm?: string;
  ulb_id?: number;
  /** 1: all potholes of this road are declared, and repairs may begin */
  wrk_aprvd_in?: Mark;
  /** when the road's potholes were certified, already formatted */
  crtfyts?: string | null;
  /** numbers of potholes: all, repaired, in progress, and rejected */
  pthle_ct?: number;
  cmp_ct?: number;
  pnd_ct?: number;
  rjct_ct?: number;
  /** volume of all its potholes, in cubic metres */
  vol?: number;
}

/** A type of road, and the number of its roads. */
export interface RoadTypeCount {
  rd_typ_id: number;
  rd_typ_nm: string;
  rd_ct?: number;
}

/** The record that the screen with potholes is opened with: a road, a work, or both. */
export type SurveyRow = Partial<SurveyRoad & RoadWork>;

/** A pothole as listed before the user certifies it. The request that certifies potholes contains these rows. */
export interface CertifiedPothole {
  pthle_id?: number;
  crtfy_in?: Mark | null;
  crtfy_ts?: string | null;
}

export interface PotholeRecord {
  pthle_id: number;
  /** review: 1 approved, 0 rejected, null not reviewed yet */
  aprve_in: Mark | null;
  /** 1: deleted */
  d_in?: Mark;
  pthle_sts_nm?: string;
  /** length, width and depth in metres */
  pthle_lngth_ct?: number;
  pthle_wdth_ct?: number;
  pthle_dpth_ct?: number;
  /** who declared the pothole, and when */
  fst_nm?: string;
  pi_ts?: string;
  lat?: number;
  lng?: number;
  /** photos from before the repair, from a distance and from close up, and when they were uploaded */
  intl_lng_img_url_tx?: string | null;
  intl_shrt_img_url_tx?: string | null;
  intl_img_upld_ts?: string | null;
  /** photos from after the repair: a single one, or one from a distance and one from close up */
  fnl_img_url_tx?: string | null;
  fnl_lng_img_url_tx?: string | null;
  fnl_shrt_img_url_tx?: string | null;
  fnl_img_upld_ts?: string | null;
}

/** The body of the request that declares a new pothole. */
export interface PotholeDeclaration extends Pick<
  PotholeRecord,
  'pthle_lngth_ct' | 'pthle_wdth_ct' | 'pthle_dpth_ct' | 'lat' | 'lng'
> {
  rd_id?: number;
  ulb_id?: number;
  svm_id?: number;
  /** photos from a distance and from close up */
  lng_vw_img_txt: string;
  shrt_vw_img_txt: string;
}
