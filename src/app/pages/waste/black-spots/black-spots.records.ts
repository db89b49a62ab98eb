import type { Mark } from '@app/providers/api-service/session.records';
import type { Area } from '@app/town/area-figures/area.records';
import type { BlackSpotSummary } from '@app/town/handed.records';

/** A black spot as the list has it: once for each of its photos. */
export interface SpotRow extends BlackSpotSummary {
  blck_spt_ctgry_id: number;
  rd_id: number;
  /** how far it reaches in metres, as it is sent and as it is drawn */
  blck_spt_rng: number;
  rds_ct: number;
  dstnce_chk_in?: Mark;
  /** outline of the ward */
  poly_fnce_tx?: string;
  /** the category's picture on maps */
  ctgry_icn?: string;
  svm_nm: string;
  /** "Aprvd" opens the daily inspection; else the note says why there is none */
  hndlr_tx: string;
  dscn_tx?: string;
  /** whether the inspection asks if the spot is clean */
  showradio_in?: Mark;
  /** whether today's inspection was sent in, and when */
  sbmt_in?: Mark;
  /** when it became a green spot */
  grn_ts?: string | null;
  /** what it found */
  cln_in?: Mark;
  blck_spt_sts_tx?: string;
  trnsctn_sts_nm?: string;
  rmrk_txt?: string;
  /** 1 is the graver one */
  blck_spt_clsfctn_id?: number;
  clsfctn_nm?: string;
  mstr_sts?: string;
  elgble_sts?: string;
  rjct_in?: Mark;
  rjct_cmnt_txt?: string;
  /** quality check: 3 has a reason */
  blck_spt_qc_id?: number;
  qc_nm?: string;
  blck_rmks_nm?: string;
  /** days on which it was inspected */
  count?: number;
  blck_spt_rn_id?: number;
  /** one of today's photos */
  imge_url_tx?: string | null;
}

/** A black spot with all its photos of the day. */
export interface Spot extends SpotRow {
  images: readonly { url: string }[];
}

/** Where a spot is, for its map. */
export type SpotPosition = Pick<SpotRow, 'lat' | 'lng' | 'rds_ct' | 'poly_fnce_tx' | 'ctgry_icn'>;

/** How many there are of each kind. */
export interface BlackSpotCardCounts {
  ttl_blck_spt_ct?: number;
  blck_spt_ct?: number;
  ttl_grn_blck_spt_ct?: number;
  atnd_ct?: number;
  pndng_ct?: number;
  rjct_ct?: number;
  /** towns or secretariats with an inspection, and without one */
  ulb_atnd?: number;
  nt_atnd_cnt?: number;
}

/** The spots of a town, or of a secretariat. */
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
  /** how far such a spot reaches, in metres */
  blck_spt_rng?: number;
}

export interface SpotClass {
  clsfctn_id: number;
  clsfctn_nm: string;
}

/** What a list of spots is asked with. */
export interface SpotsQuestion {
  svm_id: number | undefined;
  /** without any it is for all */
  rd_id: readonly number[];
  blck_spt_ctgry_id: readonly number[];
  slctCard: SpotsCard;
}

/** What the list shows, as the server calls it. */
export type SpotsCard = 'Total' | 'Active' | 'Green' | 'Attended' | 'Pending' | 'Rejected';

/** What the form is opened with; without a spot a new one is recorded. */
export interface SpotToEdit extends Partial<
  Pick<SpotRow, 'blck_spt_id' | 'svm_id' | 'svm_nm' | 'blck_spt_edt_in' | 'blck_spt_rng'>
> {
  /** the question that has shown it in its list */
  shownBy?: SpotsQuestion;
}

/** The ward of a secretariat. */
export interface WardOutline {
  poly_fnce_tx?: string;
}

/** A photo that a spot was registered with. */
interface StoredSpotPhoto {
  imge_url_tx: string;
  imge_id: number;
}

/** A spot as it can be corrected. */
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
  /** as the list has them */
  blck_spt_edt_in?: Mark;
  blck_spt_rng?: number;
}

/** A day on which the spot was inspected; the first one also tells since when it should be. */
export interface MonitoredDay {
  dt: string;
  strt_dt: string;
}

export interface MasterPhoto {
  imge_url_tx: string;
  side_txt: string;
}

/** Inspected days, and of how many. */
export interface MonitoringCounts {
  count?: number;
  dy_ct?: number;
}

export interface RunPhotoSet {
  img_ts: string;
  /** what was decided of it, and when */
  aprvl_sts_txt?: string | null;
  aprvl_dt?: string;
  images: { imge_url_tx: string }[] | null;
}

/** What was sent in on a day. */
export interface RunHistoryDay {
  dt: string;
  blck_spt_id: number;
  blck_spt_rn_id?: number;
  /** whether its photos may be replaced, and whether it is approved */
  edt_in?: Mark;
  aprv_in?: Mark;
  attachments?: RunPhotoSet[] | null;
}
