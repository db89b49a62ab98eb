/** The public health workers of a place on one day. */
export interface AttendanceCountRow {
  tot_emp: number;
  /** present, absent, on their week off: how many, and how many of a hundred */
  prsnt_ct: number;
  ab_ct: number;
  wkf_ct: number;
  prsnt_p: number;
  ab_p: number;
  wkf_p: number;
}

/** The attendance of one town, or of one secretariat. */
export interface AttendanceGroupRow {
  ulb_id?: number;
  ulb_nm?: string;
  svm_id?: number;
  svm_qdrn_cd?: string;
  /** name of the secretariat */
  emp_grp_nm?: string;
  tot_emp: number;
  prsnt_ct: number;
  /** present, of a hundred */
  prsnt_per: number | string;
}

/** What the workers of one secretariat are opened with. */
export interface SecretariatDay {
  svmdata: AttendanceGroupRow;
  day: string;
}

/** One worker on one day. A week off is granted and removed with the whole row. */
export interface SvmEmployeeRow {
  emp_id: number;
  /** "Attended" or "Not Attended" */
  prsnt_in: string;
  /** the day's week off, if there is one */
  emp_wkf_id: number | null;
  /** the name stands in one of the two, and so does the time of coming */
  EMPLOYEE_NAME?: string;
  EMP_NAME?: string;
  prsnt_tm?: string | null;
  IN_TIME?: string | null;
  mble_nu?: string | null;
  DESIGNATION?: string;
  /** photo taken on coming */
  img_url_tx?: string | null;
}

/** One day of a worker's month. */
export interface MonthAttendanceDay {
  /** as it is shown */
  day_dt: string | number;
  /** DD-MM-YYYY */
  dt_nm?: string | null;
  /** 1: attended, 0: not; a day without a mark is neither */
  cvrd_sts_in?: number | string | null;
}

/** Staff of the secretariats, and the volunteers beside them. */
export interface SvmWiseCounts {
  TOT_SEC_EMP_CNT: number;
  /** present */
  TOT_SEC_EMP_IN: number;
  /** volunteers */
  TOT_SEC_VV_CNT: number;
  /** volunteers present */
  TOT_VOL_IN: number;
}

/** The counts of one district, town or secretariat. */
export interface SvmWiseRow extends SvmWiseCounts {
  DISTRICT_NAME?: string;
  MANDAL_NAME?: string;
  SECRETARIAT_NAME?: string;
  LGD_DIST_CODE?: number | string;
}

export interface SvmWiseAttendance {
  result?: SvmWiseRow[] | null;
  counts?: SvmWiseCounts;
}

/** The secretaries of a place: all, present, absent. */
export interface SecretaryCounts {
  scrtry_ttl?: number;
  scrtry_prsnt?: number;
  scrtry_absnt?: number;
}

/** A town or a secretariat with its secretaries. */
export interface SvmGroupRow {
  ulb_id: number;
  ulb_nm?: string;
  svm_id?: number;
  svm_nm?: string;
  scrtry_ttl: number;
  scrtry_prsnt: number;
  /** present, of a hundred */
  sct_prsnt_prcnt: number | string;
  /** what the staff is asked for with */
  lorq_ulb_id?: number;
  svm_qdrn_cd?: string;
  lorq_dstrct_id?: number;
}

/** One of the staff of a secretariat on one day. */
export interface SvmStaffRow {
  EMP_ID: string;
  EMP_NAME: string;
  IN_TIME: string | null;
  OUT_TIME: string | null;
}

/** One employee's days, and the photos of today. */
export interface EmployeeAttendanceSummary {
  /** days of attendance and of leave */
  atndnce?: string[] | null;
  leaves?: string[] | null;
  today?: CheckInPhotos | null;
}

/** Taken on coming and on going: paths at the server. */
export interface CheckInPhotos {
  chk_in_img_url_tx?: string | null;
  chk_out_img_url_tx?: string | null;
}
