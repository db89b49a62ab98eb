import type { Flag } from '@app/providers/api-service/session.records';

/** The figures that a dashboard card passes to its screen. */
export interface DashboardCardData<Figures> {
  handlerData?: Figures;
}

/** A kind of place to work at, such as toilets. */
export interface PlaceCategory {
  fnce_ctgry_id: number | string;
  fnce_ctgry_nm?: string | null;
  /** name and description on a dashboard card */
  optn_nm?: string;
  dscrptn_txt?: string;
  count?: number | null;
}

/** Passed to the form for a new place, such as a toilet. */
export interface NewPlaceParams {
  fnce_ctgry: PlaceCategory;
}

export interface TaskDayCounts {
  /** date, such as `24-12-2026` */
  frmtd_dt: string;
  /** weekday */
  day_nm: string;
  Totalcount?: number;
  Completedcount?: number;
  pendingcount?: number;
  /** the figures by kind of place; only some routes send them */
  counts?: CategoryCounts[] | null;
}

export interface CategoryCounts {
  /** kind of place, such as "Public Toilets" */
  fnce_ctgry_nm?: string | null;
  assigned: number;
  /** number of completed tasks */
  cmltd_ct: number;
}

/** Tells a list of tasks which ones to show. */
export interface TaskListParams {
  fnce_ctgry_id?: number | string;
  /** such as `24-12-2026` */
  date?: string;
  /** weekday */
  day?: string;
  data?: TaskDayCounts;
  /** number of the tapped card, if the list was opened from Home */
  card?: 2 | 3;
  /** tasks that are shown at first: 1 all, 2 completed, 3 pending */
  segment?: 1 | 2 | 3;
}

export interface VisitListParams {
  /** which figure the user has tapped on the dashboard: 1 for the first */
  card?: number;
}

/** A black spot: a place where waste piles up. */
export interface BlackSpotSummary {
  blck_spt_id: number;
  blck_spt_cd: string;
  blck_spt_ctgry_nm: string;
  rd_nm: string;
  lndmrk_tx?: string;
  lat: number;
  lng: number;
  svm_id: number;
  sbmt_ts?: string;
  crte_ts?: string;
  /** name of the user who created the black spot */
  crte_by?: string;
  /** phone number of the same user */
  mble_ph?: string;
  /** whether the user can edit and delete the black spot */
  blck_spt_edt_in?: Flag;
  blck_spt_dlte_in?: Flag;
  /** status, such as "Approved" */
  aprv_sts?: string;
}
