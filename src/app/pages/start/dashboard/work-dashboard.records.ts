import type { FromCard } from '@app/town/handed.records';
import type { TicketTopic } from '@app/town/tickets/tickets.records';

/** A count as the server sends it: a number or its digits. */
export type Count = number | string | null;

export interface DepartmentRow {
  /** 0: all departments */
  dprt_id: number;
  /** its name here, and on the department dashboard */
  app_dprt_nm: string;
  dprt_nm?: string;
}

/** A kind of work, with what it offers. */
export interface WorkCategory {
  /** name */
  wrk_grp_nm: string;
  options: WorkOption[] | null;
}

/** One offer: a card with today's figures that leads to the work. It travels whole, also what isn't named here. */
export interface WorkOption extends TicketTopic, FromCard<HandlerData> {
  /** name */
  optn_nm: string;
  /** key of what the card shows */
  hndlr_tx: string;
  /** address of its screen, under either name */
  ov_url_tx?: string;
  ap_url_tx?: string;
  /** kind of place that is worked on; 15: potholes */
  fnce_ctgry_id?: number | string;
}

/** An option's figures: rows, or one record. */
export type HandlerData = object;

/** Grievances of one source in the last 30 days. */
export interface GrievanceTile {
  tckt_srce_id: number;
  /** name */
  tckt_srce_nm: string;
  /** received */
  rcvd: number;
  /** in progress */
  inprgrs: number;
  clsd: number;
  /** past the time promised for them */
  sla_tkt_ct?: number;
  /** ... and still open */
  opn_sla_tkt_ct?: number;
  /** ... and closed since */
  cls_sla_tkt_ct?: number;
}

/** Staff of the secretariats, and the volunteers beside them. */
export interface SecretariatAttendanceSummary {
  counts?: {
    TOT_SEC_EMP_CNT?: Count;
    /** present */
    TOT_SEC_EMP_IN?: Count;
    /** volunteers */
    TOT_SEC_VV_CNT?: Count;
    /** volunteers present */
    TOT_VOL_IN?: Count;
    /** volunteers, where the server counts them itself */
    total_emp?: Count;
    total_prsnt?: Count;
  };
  /** the staff, where the server counts it itself */
  emp_cnt?: { total_emp?: Count; total_prsnt?: Count };
  /** rows of the screen behind the card */
  result?: object[] | null;
}

export interface SecretaryAttendanceCounts {
  /** total */
  scrtry_ttl: Count;
  scrtry_prsnt: Count;
  scrtry_absnt: Count;
  /** the same of the volunteers */
  vlntr_ttl: Count;
  vlntr_prsnt: Count;
  vlntr_absnt: Count;
}

/** Public health workers of one designation. */
export interface DesignationAttendanceRow {
  /** designation */
  dsgn_nm?: string;
  tot_emp: Count;
  prsnt_ct: Count;
  ab_ct: Count;
  /** on their day off */
  wkf_ct: Count;
}

export interface GrievanceOptionCounts {
  total: Count;
  inprogress: Count;
  closed: Count;
  /** escalated to each level */
  lvl1_escld_ct: Count;
  lvl2_escld_ct: Count;
  lvl3_escld_ct: Count;
}

/** Buildings raised without leave. */
export interface ConstructionOptionCounts {
  total: Count;
  open: Count;
  closed: Count;
}

export interface CanteenOptionCounts {
  /** places in total, completed, pending */
  ttl_lctn_ct: Count;
  ttl_cmp_lctn_ct: Count;
  ttl_pndn_lctn_ct: Count;
}

export interface BlackSpotOptionCounts {
  /** on the master list */
  ttl_blck_spt_ct: Count;
  /** turned green */
  ttl_grn_blck_spt_ct: Count;
  /** still black */
  blck_spt_ct: Count;
}

/** Stray dogs. The last two read the other way round than their names: so the server fills them. */
export interface AbcOptionCounts {
  /** all */
  strlzd_vcnated: Count;
  /** sterilised and vaccinated */
  no_strlzd_vcnated: Count;
  /** still to be */
  strilized: Count;
}

export interface VehicleOptionCounts {
  tot_veh: Count;
  active_veh_ct: Count;
  /** distance travelled */
  trvld_dist: Count;
}

export interface HouseholdSegregationOptionCounts {
  /** households in total, with their waste collected, and collected segregated */
  tot_hshlds_ct: Count;
  clctd_hshlds_ct: Count;
  sgrtd_hshlds_ct: Count;
}

export interface SvmSegregationOptionCounts extends HouseholdSegregationOptionCounts {
  unclctd_hshlds_ct: Count;
  unsgrtd_ct: Count;
  /** secretariats in total, and the same of them */
  svm_ct: Count;
  clctd_hshlds_svm: Count;
  unclctd_hshlds_svm: Count;
  sgrtd_hshlds_svm: Count;
  unsgrtd_hshlds_svm: Count;
}

/** Tagged gates, and those that the collection reached. */
export interface GateCoverageOptionCounts {
  /** of households */
  res_gts: Count;
  res_cvrd: Count;
  /** of shops and offices */
  com_gts: Count;
  com_cvrd: Count;
  /** all; the screens behind the card show these two */
  tot_gtes?: Count;
  svm_nm?: string;
}

/** Property tax in the first row, water tax in the second. */
export interface TaxOptionCounts {
  /** households */
  ttl_hs_hld: Count;
  /** demand and collection: of this year, its penalties, the arrears, their penalties */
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
  /** reported */
  tot: number;
  /** repaired */
  cmp: number;
  resData: PotholeRoadTypeRow[] | null;
}

interface PotholeRoadTypeRow {
  /** type of road */
  rd_typ_nm: string;
  total: number;
  completed: number;
}

/** One type of waste at the processing plants, in tonnes. */
export interface WasteTypeRow {
  /** 1 to 3: waste, 4: another quantity */
  wste_typ_id: number;
  wste_typ_nm: string;
  /** received */
  gnrtd_wt: Count;
  /** processed */
  prcsnd_wt: Count;
  /** left */
  unprcsd_wt: Count;
}
