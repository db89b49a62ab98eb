import type { Mark } from '@app/providers/api-service/session.records';

/** What the card of the dashboard hands to its screen: the figures, if they have come. */
export interface FromCard<Figures> {
  handlerData?: Figures;
}

/** A kind of place. It travels whole, also what isn't named here. */
export interface FunctionCategory {
  fnce_ctgry_id: number | string;
  /** name; cards of the dashboard have another one, and a line about it */
  fnce_ctgry_nm?: string | null;
  optn_nm?: string;
  dscrptn_txt?: string;
  /** how many places there are */
  count?: number | null;
}

/** What the form for a new place is opened with. */
export interface NewPlaceOf {
  fnce_ctgry: FunctionCategory;
}

/** The user's tasks of one day in figures. */
export interface TaskDayCounts {
  /** the day, `24-12-2026`, and its weekday */
  frmtd_dt: string;
  day_nm: string;
  /** assigned */
  Totalcount?: number;
  Completedcount?: number;
  pendingcount?: number;
  /** by kind of place; only the list of assigned tasks has them */
  counts?: CategoryCounts[] | null;
}

export interface CategoryCounts {
  /** kind of place; a secretariat without places has none */
  fnce_ctgry_nm?: string | null;
  assigned: number;
  /** completed */
  cmltd_ct: number;
}

/** Which tasks a list is opened for. Any of it may be missing. */
export interface TasksOf {
  /** kind of place */
  fnce_ctgry_id?: number | string;
  /** the day, `24-12-2026`, and its weekday */
  date?: string;
  day?: string;
  /** its figures, as far as the opener knows them */
  data?: TaskDayCounts;
  /** the card of Home that these tasks were counted on */
  card?: 2 | 3;
  /** what is shown first: 1 all, 2 the completed ones, 3 the pending ones */
  segment?: 1 | 2 | 3;
}

/** Which of the figures about field visits was tapped, counted from 1. */
export interface VisitsCounted {
  card?: number;
}

/** What a black spot's summary is opened with, by the list or by a notice; only a notice knows its status. */
export interface BlackSpotSummary {
  blck_spt_id: number;
  /** code */
  blck_spt_cd: string;
  /** category */
  blck_spt_ctgry_nm: string;
  /** road */
  rd_nm: string;
  /** landmark */
  lndmrk_tx?: string;
  lat: number;
  lng: number;
  svm_id: number;
  /** when it was sent in, and first recorded */
  sbmt_ts?: string;
  crte_ts?: string;
  /** who recorded it, and the phone number */
  crte_by?: string;
  mble_ph?: string;
  /** what the user may do with it */
  blck_spt_edt_in?: Mark;
  blck_spt_dlte_in?: Mark;
  /** "Approved", "Rejected" or neither yet */
  aprv_sts?: string;
}
