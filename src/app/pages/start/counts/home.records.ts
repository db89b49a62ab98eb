/** Number of tickets by status. */
export interface OverallCounts {
  /** tickets opened today */
  dy_opn_ct?: number;
  tl_opn_ct?: number;
  tl_clsd_ct?: number;
  tl_escld_ct?: number;
}

/** Today's staff attendance. The screen adds up all rows. */
export interface AttendanceCount {
  tot_emp?: number;
  prsnt_ct?: number;
}

/** One day of the door-to-door collection. The first row is today's. */
export interface GateScanCounts {
  scnd_gts: number;
  tot_gts: number;
}

/** Attendance of the collection staff on one day. The first row is today's. */
export interface CollectionStaffCounts {
  pr_cnt: number;
  tot_cnt: number;
}
