/** How many tickets of one kind there are. */
export interface OverallCounts {
  /** opened today */
  dy_opn_ct?: number;
  /** open */
  tl_opn_ct?: number;
  /** closed */
  tl_clsd_ct?: number;
  /** escalated */
  tl_escld_ct?: number;
}

/** The staff of one place today. */
export interface AttendanceCount {
  tot_emp?: number;
  /** present */
  prsnt_ct?: number;
}

/** One day of the door-to-door collection; a list of them starts with today. */
export interface GateDay {
  /** gates scanned, of all */
  scnd_gts: number;
  tot_gts: number;
}

/** The staff on one day; a list of days starts with today. */
export interface GateStaffDay {
  /** present, of all */
  pr_cnt: number;
  tot_cnt: number;
}
