import type { Flag } from '@app/providers/api-service/session.records';
import type { Area } from '@app/town/area-figures/area.records';
import type { BlackSpotSummary } from '@app/town/screen-params.records';

/** A row in the list of black spots. A spot with four photos from today has four rows. */
export interface SpotRow extends BlackSpotSummary {
  blck_spt_ctgry_id: number;
  rd_id: number;
  /** radius of the black spot in metres */
  blck_spt_rng: number;
  /** the radius that maps show, in metres */
  rds_ct: number;
  dstnce_chk_in?: Flag;
  /** outline of the ward */
  poly_fnce_tx?: string;
  /** the category's marker on maps */
  ctgry_icn?: string;
  svm_nm: string;
  /** "Aprvd" if the user can inspect the spot */
  hndlr_tx: string;
  /** why the spot can't be inspected */
  dscn_tx?: string;
  /** whether the inspection asks if the spot is clean */
  showradio_in?: Flag;
  /** whether today's inspection was sent */
  sbmt_in?: Flag;
  /** when the spot was found clean, and became a "Greenspot" */
  grn_ts?: string | null;
  /** whether today's inspection has found the spot clean */
  cln_in?: Flag;
  blck_spt_sts_tx?: string;
  trnsctn_sts_nm?: string;
  rmrk_txt?: string;
  /** classification, such as 1 for "Priority" */
  blck_spt_clsfctn_id?: number;
  clsfctn_nm?: string;
  mstr_sts?: string;
  elgble_sts?: string;
  rjct_in?: Flag;
  rjct_cmnt_txt?: string;
  /** 3: the quality check has rejected the spot */
  blck_spt_qc_id?: number;
  qc_nm?: string;
  /** why the quality check has rejected the spot */
  blck_rmks_nm?: string;
  /** number of days with an inspection */
  count?: number;
  blck_spt_rn_id?: number;
  /** a photo from today's inspection */
  imge_url_tx?: string | null;
}

/** A black spot with all photos from today's inspection. */
export interface Spot extends SpotRow {
  images: readonly { url: string }[];
}

export type SpotOnMap = Pick<SpotRow, 'lat' | 'lng' | 'rds_ct' | 'poly_fnce_tx' | 'ctgry_icn'>;

/** Numbers of black spots on the cards above their list. */
export interface BlackSpotCardCounts {
  ttl_blck_spt_ct?: number;
  blck_spt_ct?: number;
  ttl_grn_blck_spt_ct?: number;
  atnd_ct?: number;
  pndng_ct?: number;
  rjct_ct?: number;
  /** number of towns or secretariats with an inspection */
  ulb_atnd?: number;
  /** number of towns or secretariats without an inspection */
  nt_atnd_cnt?: number;
}

export interface AreaSpotCounts extends Area {
  ttl_blck_spt_ct?: number;
  blck_spt_ct?: number;
  ttl_grn_blck_spt_ct?: number;
}

export interface SpotRoad {
  rd_id: number;
  rd_nm: string;
}

export interface SpotCategory {
  blck_spt_ctgry_id: number;
  blck_spt_ctgry_nm: string;
  /** radius of this category's black spots, in metres */
  blck_spt_rng?: number;
}

export interface SpotClassification {
  clsfctn_id: number;
  clsfctn_nm: string;
}

/** The request for a list of black spots. */
export interface SpotsRequest {
  svm_id: number | undefined;
  /** ids of the roads; empty: all roads */
  rd_id: readonly number[];
  /** ids of the categories; empty: all categories */
  blck_spt_ctgry_id: readonly number[];
  slctCard: 'Total' | 'Rejected';
}

/** The cards above the list. The selected card filters the list. */
export type StatusCard = 'Total' | 'Active' | 'Green' | 'Attended' | 'Pending' | 'Rejected';

/** The black spot to correct, or only the secretariat of a new one. */
export type SpotToEdit = Partial<
  Pick<SpotRow, 'blck_spt_id' | 'svm_id' | 'svm_nm' | 'blck_spt_edt_in' | 'blck_spt_rng'>
>;

export interface WardOutline {
  poly_fnce_tx?: string;
}

/** A photo from a black spot's record, not from an inspection. */
interface StoredSpotPhoto {
  imge_url_tx: string;
  imge_id: number;
}

/** The record of a black spot, for the form that corrects it. */
export interface BlackSpotDetail {
  rd_id: number;
  rd_nm: string;
  blck_spt_ctgry_id: number;
  blck_spt_ctgry_nm: string;
  blck_spt_clsfctn_id: number;
  lndmrk_tx: string | null;
  lat: number;
  lng: number;
  attachments?: StoredSpotPhoto[] | null;
  /** `StoredSpots` adds these two values from the list of spots */
  blck_spt_edt_in?: Flag;
  blck_spt_rng?: number;
}

/** A day on which a black spot was inspected. */
export interface MonitoredDay {
  dt: string;
  /** first day on which an inspection was due */
  strt_dt: string;
}

export interface MasterPhoto {
  imge_url_tx: string;
  side_txt: string;
}

/** Numbers of days with an inspection, and of days when one was due. */
export interface MonitoringCounts {
  count?: number;
  dy_ct?: number;
}

export interface RunPhotoSet {
  img_ts: string;
  aprvl_sts_txt?: string | null;
  aprvl_dt?: string;
  images: { imge_url_tx: string }[] | null;
}

/** A day's inspection of a black spot. */
export interface RunHistoryDay {
  dt: string;
  blck_spt_id: number;
  blck_spt_rn_id?: number;
  /** whether the photos can be replaced */
  edt_in?: Flag;
  /** whether the inspection is approved */
  aprv_in?: Flag;
  attachments?: RunPhotoSet[] | null;
}
