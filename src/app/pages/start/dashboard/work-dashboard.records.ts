import type { FromCard } from '@app/town/handed.records';
import type { TicketTopic } from '@app/town/tickets/tickets.records';

/** A count as the server sends it: a number or its digits. */
export type Count = number | string | null;

export interface DepartmentRow {
  /** 0: all departments */
  dprt_id: number;
  /** name that Home shows */
  app_dprt_nm: string;
  /** name that the department dashboard shows */
  dprt_nm?: string;
}

/** A category of work, such as "Taxes", with its options. */
export interface WorkCategory {
  /** name of the category */
  wrk_grp_nm: string;
  options: WorkOption[] | null;
}

/**
 * An option: a kind of work with a card on the dashboard. The request for its figures contains the whole option, even
 * fields that aren't declared here.
 */
export interface WorkOption extends TicketTopic, FromCard<HandlerData> {
  /** name of the option */
  optn_nm: string;
  /** key that says how the option is shown and what it opens: see `OPTION_CARDS` and `OptionScreens` */
  hndlr_tx: string;
  /** address of the screen that the card opens; the server uses either name */
  ov_url_tx?: string;
  ap_url_tx?: string;
  /** id of the kind of place that the work is about, such as 15 for potholes */
  fnce_ctgry_id?: number | string;
}

/** The figures of a dashboard card, as the server sends them: an array of rows, or a single record. */
export type HandlerData = object;

/** Number of grievances from one source, such as the field app, in the last 30 days. */
export interface GrievanceTile {
  tckt_srce_id: number;
  tckt_srce_nm: string;
  /** received grievances */
  rcvd: number;
  /** grievances in progress */
  inprgrs: number;
  /** closed grievances */
  clsd: number;
  /** grievances that weren't closed in the promised time (SLA breached) */
  sla_tkt_ct?: number;
  /** late grievances (SLA breached) that are still open */
  opn_sla_tkt_ct?: number;
  /** late grievances (SLA breached) that are closed by now */
  cls_sla_tkt_ct?: number;
}

/** Attendance of the secretariats' staff and volunteers. */
export interface SecretariatAttendanceSummary {
  counts?: {
    /** staff */
    TOT_SEC_EMP_CNT?: Count;
    /** staff who are present */
    TOT_SEC_EMP_IN?: Count;
    /** volunteers */
    TOT_SEC_VV_CNT?: Count;
    /** volunteers who are present */
    TOT_VOL_IN?: Count;
    /** volunteers: total and present. Some replies use these keys instead of `TOT_SEC_VV_CNT` and `TOT_VOL_IN` */
    total_emp?: Count;
    total_prsnt?: Count;
  };
  /** staff: total and present; if sent, they are used instead of `TOT_SEC_EMP_CNT` and `TOT_SEC_EMP_IN` */
  emp_cnt?: { total_emp?: Count; total_prsnt?: Count };
  /** rows for the screen that the card opens */
  result?: object[] | null;
}

export interface SecretaryAttendanceCounts {
  /** secretaries: total, present, absent */
  scrtry_ttl: Count;
  scrtry_prsnt: Count;
  scrtry_absnt: Count;
  /** volunteers: total, present, absent */
  vlntr_ttl: Count;
  vlntr_prsnt: Count;
  vlntr_absnt: Count;
}

/** Attendance of the public health workers with one designation, such as drivers. */
export interface DesignationAttendanceRow {
  /** designation */
  dsgn_nm?: string;
  /** workers: total, present, absent */
  tot_emp: Count;
  prsnt_ct: Count;
  ab_ct: Count;
  /** workers on their day off */
  wkf_ct: Count;
}

export interface GrievanceOptionCounts {
  total: Count;
  inprogress: Count;
  closed: Count;
  /** grievances escalated to level 1, 2 and 3 */
  lvl1_escld_ct: Count;
  lvl2_escld_ct: Count;
  lvl3_escld_ct: Count;
}

/** Number of unauthorised buildings. */
export interface ConstructionOptionCounts {
  total: Count;
  open: Count;
  closed: Count;
}

export interface CanteenOptionCounts {
  /** canteens: total, completed, pending */
  ttl_lctn_ct: Count;
  ttl_cmp_lctn_ct: Count;
  ttl_pndn_lctn_ct: Count;
}

export interface BlackSpotOptionCounts {
  /** black spots on the master list */
  ttl_blck_spt_ct: Count;
  /** black spots that have become green spots */
  ttl_grn_blck_spt_ct: Count;
  /** active black spots */
  blck_spt_ct: Count;
}

/** Number of stray dogs. The server's field names are misleading: the comments say what the fields contain. */
export interface AbcOptionCounts {
  /** all stray dogs */
  strlzd_vcnated: Count;
  /** sterilised and vaccinated */
  no_strlzd_vcnated: Count;
  /** not sterilised and vaccinated yet */
  strilized: Count;
}

export interface VehicleOptionCounts {
  /** vehicles: total, active */
  tot_veh: Count;
  active_veh_ct: Count;
  /** distance travelled */
  trvld_dist: Count;
}

export interface HouseholdSegregationOptionCounts {
  /** households: total, with waste collected, with segregated waste collected */
  tot_hshlds_ct: Count;
  clctd_hshlds_ct: Count;
  sgrtd_hshlds_ct: Count;
}

export interface SvmSegregationOptionCounts extends HouseholdSegregationOptionCounts {
  /** households without waste collected, and without segregated waste collected */
  unclctd_hshlds_ct: Count;
  unsgrtd_ct: Count;
  /** number of secretariats: all, with and without waste collection, with and without segregated waste collection */
  svm_ct: Count;
  clctd_hshlds_svm: Count;
  unclctd_hshlds_svm: Count;
  sgrtd_hshlds_svm: Count;
  unsgrtd_hshlds_svm: Count;
}

/** Number of tagged gates, and how many of them the waste collection has covered. */
export interface GateCoverageOptionCounts {
  /** gates of households: total, covered */
  res_gts: Count;
  res_cvrd: Count;
  /** gates of shops and offices: total, covered */
  com_gts: Count;
  com_cvrd: Count;
  /** number of all gates, and the secretariat's name: shown on the screens that the card opens, not on the card */
  tot_gtes?: Count;
  svm_nm?: string;
}

/** The amounts of one tax. The server sends two rows: the property tax, then the water tax. */
export interface TaxOptionCounts {
  /** number of households */
  ttl_hs_hld: Count;
  /**
   * amounts due (`dmnd`) and collected (`clctn`): this year's, the arrears (`arr`), and the penalties for each
   * (`pnlty`)
   */
  crnt_yr_dmnd_ct: Count;
  crnt_yr_clctn_ct: Count;
  crnt_yr_pnlty_dmnd_ct: Count;
  crnt_yr_pnlty_clctn_ct: Count;
  arr_dmnd_ct: Count;
  arr_clctn_ct: Count;
  arr_pnlty_dmnd_ct: Count;
  arr_pnlty_clctn_ct: Count;
}

export interface PotholeOptionSummary {
  /** reported potholes */
  tot: number;
  /** repaired potholes */
  cmp: number;
  resData: PotholeRoadTypeRow[] | null;
}

interface PotholeRoadTypeRow {
  rd_typ_nm: string;
  total: number;
  completed: number;
}

/** One type of waste at the processing plants, in tonnes. */
export interface WasteTypeRow {
  /** id; only types 1 to 4 have figures on the card */
  wste_typ_id: number;
  wste_typ_nm: string;
  /** received waste */
  gnrtd_wt: Count;
  /** processed waste */
  prcsnd_wt: Count;
  /** waste that isn't processed yet */
  unprcsd_wt: Count;
}
