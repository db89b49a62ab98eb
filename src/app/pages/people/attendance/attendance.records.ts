/** Public health workers in an area on one day. */
export interface AttendanceCountRow {
  tot_emp: number;
  prsnt_ct: number;
  /** number of absent workers */
  ab_ct: number;
  /** number of workers on a week off */
  wkf_ct: number;
  /** share of present workers in per cent */
  prsnt_p: number;
  ab_p: number;
  wkf_p: number;
}

/** Attendance in a town or a secretariat. */
export interface AttendanceGroupRow {
  ulb_id?: number;
  ulb_nm?: string;
  svm_id?: number;
  svm_qdrn_cd?: string;
  /** name of the secretariat */
  emp_grp_nm?: string;
  tot_emp: number;
  prsnt_ct: number;
  prsnt_per: number | string;
}

/** The record that opens the list of a secretariat's workers. */
export interface WorkerListParams {
  svmdata: AttendanceGroupRow;
  day: string;
}

/** One worker on one day. */
export interface SvmEmployeeRow {
  emp_id: number;
  /** "Attended" or "Not Attended" */
  prsnt_in: string;
  /** only set if the employee has the day off */
  emp_wkf_id: number | null;
  /** name; some replies call it `EMP_NAME` */
  EMPLOYEE_NAME?: string;
  EMP_NAME?: string;
  /** time of the check-in; some replies call it `IN_TIME` */
  prsnt_tm?: string | null;
  IN_TIME?: string | null;
  mble_nu?: string | null;
  DESIGNATION?: string;
  /** address of the photo from the check-in */
  img_url_tx?: string | null;
}

export interface MonthAttendanceDay {
  /** day of the month, such as 5 */
  day_dt: string | number;
  /** date, as `24-12-2026` */
  dt_nm?: string | null;
  /** 1: attended, 0: not attended, empty: unknown */
  cvrd_sts_in?: number | string | null;
}

/** Staff and volunteers in the secretariats. */
export interface StaffCounts {
  TOT_SEC_EMP_CNT: number;
  /** number of employees who are present */
  TOT_SEC_EMP_IN: number;
  /** number of volunteers */
  TOT_SEC_VV_CNT: number;
  /** number of volunteers who are present */
  TOT_VOL_IN: number;
}

export interface StaffCountRow extends StaffCounts {
  DISTRICT_NAME?: string;
  MANDAL_NAME?: string;
  SECRETARIAT_NAME?: string;
  LGD_DIST_CODE?: number | string;
}

export interface StaffAttendance {
  result?: StaffCountRow[] | null;
  counts?: StaffCounts;
}

/** Number of secretaries in an area, and how many of them are present. */
export interface SecretaryCounts {
  scrtry_ttl?: number;
  scrtry_prsnt?: number;
  scrtry_absnt?: number;
}

/** Attendance of the secretaries in a town or a secretariat. */
export interface SecretaryAttendanceRow {
  ulb_id: number;
  ulb_nm?: string;
  svm_id?: number;
  svm_nm?: string;
  scrtry_ttl: number;
  scrtry_prsnt: number;
  sct_prsnt_prcnt: number | string;
  /** ids that the list of staff needs instead of `ulb_id` and `svm_id` */
  lorq_ulb_id?: number;
  svm_qdrn_cd?: string;
  lorq_dstrct_id?: number;
}

/** A member of a secretariat's staff on one day. */
export interface SvmStaffRow {
  EMP_ID: string;
  EMP_NAME: string;
  IN_TIME: string | null;
  OUT_TIME: string | null;
}

export interface EmployeeAttendanceSummary {
  atndnce?: string[] | null;
  leaves?: string[] | null;
  today?: CheckInPhotos | null;
}

export interface CheckInPhotos {
  chk_in_img_url_tx?: string | null;
  chk_out_img_url_tx?: string | null;
}
