/** Number of tickets by status. */
export interface OverallCounts {
  /** tickets opened today */
  dy_opn_ct?: number;
  /** open tickets */
  tl_opn_ct?: number;
  /** closed tickets */
  tl_clsd_ct?: number;
  /** escalated tickets */
  tl_escld_ct?: number;
}

/** Today's staff attendance. The screen adds up all rows. */
export interface AttendanceCount {
  /** staff */
  tot_emp?: number;
  /** staff who are present */
  prsnt_ct?: number;
}

/** One day of the door-to-door collection. The first row is today's. */
export interface GateDay {
  /** gates: scanned, total */
  scnd_gts: number;
  tot_gts: number;
}

/** Attendance of the collection staff on one day. The first row is today's. */
export interface GateStaffDay {
  /** staff: present, total */
  pr_cnt: number;
  tot_cnt: number;
}
