import type { RoadWork } from '@app/pages/roads/roads.records';
import type { Flag } from '@app/providers/api-service/session.records';

/** A road, with figures about its potholes. */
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
  /** 1: all potholes of the road are recorded, so repairs may begin */
  wrk_aprvd_in?: Flag;
  /** when the potholes were certified, formatted */
  crtfyts?: string | null;
  pthle_ct?: number;
  /** number of repaired potholes */
  cmp_ct?: number;
  /** number of potholes whose repair is in progress */
  pnd_ct?: number;
  rjct_ct?: number;
  /** volume of the potholes, in cubic metres */
  vol?: number;
}

export interface RoadTypeCount {
  rd_typ_id: number;
  rd_typ_nm: string;
  rd_ct?: number;
}

/** The road, or the road work, whose potholes are shown. */
export type RoadOrWork = Partial<SurveyRoad & RoadWork>;

export interface PotholeCertification {
  pthle_id?: number;
  crtfy_in?: Flag | null;
  crtfy_ts?: string | null;
}

export interface PotholeRecord {
  pthle_id: number;
  /** review: 1 approved, 0 rejected, null not reviewed */
  aprve_in: Flag | null;
  /** 1: deleted */
  d_in?: Flag;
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
  /** photo from a distance, before the repair */
  intl_lng_img_url_tx?: string | null;
  /** photo from close up, before the repair */
  intl_shrt_img_url_tx?: string | null;
  /** when the photos before the repair were uploaded */
  intl_img_upld_ts?: string | null;
  /** photo after the repair, if there is only one */
  fnl_img_url_tx?: string | null;
  /** photo after the repair, from a distance */
  fnl_lng_img_url_tx?: string | null;
  /** photo after the repair, close up */
  fnl_shrt_img_url_tx?: string | null;
  fnl_img_upld_ts?: string | null;
}

export interface PotholeDeclaration extends Pick<
  PotholeRecord,
  'pthle_lngth_ct' | 'pthle_wdth_ct' | 'pthle_dpth_ct' | 'lat' | 'lng'
> {
  rd_id?: number;
  ulb_id?: number;
  svm_id?: number;
  lng_vw_img_txt: string;
  shrt_vw_img_txt: string;
}
