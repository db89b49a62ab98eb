import type { Mark } from '@app/providers/api-service/session.records';

/** What a dashboard card passes to the screen that it opens: its figures, if they are loaded. */
export interface FromCard<Figures> {
  handlerData?: Figures;
}

/** A kind of place where work is done, such as toilets. Pass it on whole: the server sends more fields than these. */
export interface FunctionCategory {
  fnce_ctgry_id: number | string;
  fnce_ctgry_nm?: string | null;
  /** name and description on a dashboard card */
  optn_nm?: string;
  dscrptn_txt?: string;
  /** number of places of this kind */
  count?: number | null;
}

/** Passed to the form for a new place of work: the kind of place, such as toilets. */
export interface NewPlaceOf {
  fnce_ctgry: FunctionCategory;
}

/** How many tasks the user has on one day. */
export interface TaskDayCounts {
  /** date as `24-12-2026`, and the weekday */
  frmtd_dt: string;
  day_nm: string;
  /** number of assigned tasks */
  Totalcount?: number;
  Completedcount?: number;
  pendingcount?: number;
  /** the numbers by kind of place; only some routes send them */
  counts?: CategoryCounts[] | null;
}

export interface CategoryCounts {
  /** name of the kind of place; missing if the secretariat has no places */
  fnce_ctgry_nm?: string | null;
  assigned: number;
  /** number of completed tasks */
  cmltd_ct: number;
}

/** Passed to a screen that lists tasks: the kind of place and the day that the list is limited to. */
export interface TasksOf {
  /** id of the kind of place */
  fnce_ctgry_id?: number | string;
  /** date as `24-12-2026`, and the weekday */
  date?: string;
  day?: string;
  /** the day's figures, if the previous screen has loaded them */
  data?: TaskDayCounts;
  /** number of a card on Home. If set, only the tasks of this card are listed, and the back button leads to Home */
  card?: 2 | 3;
  /** the view that is selected at first: 1 all tasks, 2 completed, 3 pending */
  segment?: 1 | 2 | 3;
}

/** Passed to the screen with field visits: which figure the user has tapped on the dashboard. 1 is the first. */
export interface VisitsCounted {
  card?: number;
}

/** A black spot: a place where waste piles up. The list and push notifications open its summary with this. */
export interface BlackSpotSummary {
  blck_spt_id: number;
  blck_spt_cd: string;
  blck_spt_ctgry_nm: string;
  rd_nm: string;
  lndmrk_tx?: string;
  lat: number;
  lng: number;
  svm_id: number;
  /** times of submission and of creation */
  sbmt_ts?: string;
  crte_ts?: string;
  /** the user who created the black spot, and their phone number */
  crte_by?: string;
  mble_ph?: string;
  /** whether the user can edit the black spot, and whether they can delete it */
  blck_spt_edt_in?: Mark;
  blck_spt_dlte_in?: Mark;
  /** status, such as "Approved" or "Rejected". Not set if the summary is opened from the list */
  aprv_sts?: string;
}
