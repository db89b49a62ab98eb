/** Number of tickets by status, either for all grievances or for the escalated ones. */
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

/** A row of today's staff attendance. The screen adds up all rows. */
export interface AttendanceCount {
  /** number of staff */
  tot_emp?: number;
  /** number of staff who are present */
  prsnt_ct?: number;
}

/** One day of the door-to-door collection. The first row that the server sends is today's. */
export interface GateDay {
  /** number of scanned gates, and of all gates */
  scnd_gts: number;
  tot_gts: number;
}

/** Attendance of the collection staff on one day. The first row that the server sends is today's. */
export interface GateStaffDay {
  /** number of staff who are present, and of all staff */
  pr_cnt: number;
  tot_cnt: number;
}
