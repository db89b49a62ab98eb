import type { DashboardCardData } from '@app/town/screen-params.records';
import type { TicketTopic } from '@app/town/tickets/tickets.records';

/** A count, as a number or as a text such as "12". */
export type Count = number | string | null;

export interface DepartmentRow {
  /** 0: all departments */
  dprt_id: number;
  /** name on Home */
  app_dprt_nm: string;
  /** name on the department dashboard */
  dprt_nm?: string;
}

/** A category of work, such as "Taxes". */
export interface WorkCategory {
  wrk_grp_nm: string;
  options: WorkOption[] | null;
}

/**
 * A kind of work with a card on the dashboard. To load the card's figures, send back the whole row, including fields
 * that aren't listed here.
 */
export interface WorkOption extends TicketTopic, DashboardCardData<CardData> {
  optn_nm: string;
  /** key for `OPTION_CARDS` and `CardNavigator` */
  hndlr_tx: string;
  /** address of the card's screen; some replies call it `ap_url_tx` */
  ov_url_tx?: string;
  ap_url_tx?: string;
  /** id of the kind of place, such as 15 for potholes */
  fnce_ctgry_id?: number | string;
}

/** Figures of a dashboard card: an array of rows, or a single record. */
export type CardData = object;

/** Grievances from one source, such as the field app, in the last 30 days. */
export interface GrievanceTile {
  tckt_srce_id: number;
  tckt_srce_nm: string;
  rcvd: number;
  inprgrs: number;
  clsd: number;
  /** grievances that weren't closed in time (SLA breached) */
  sla_tkt_ct?: number;
  /** late grievances that are still open */
  opn_sla_tkt_ct?: number;
  /** late grievances that are closed by now */
  cls_sla_tkt_ct?: number;
}

/** Attendance of the secretariats' staff and volunteers. */
export interface SecretariatAttendanceSummary {
  counts?: {
    /** number of staff */
    TOT_SEC_EMP_CNT?: Count;
    /** number of staff who are present */
    TOT_SEC_EMP_IN?: Count;
    /** number of volunteers */
    TOT_SEC_VV_CNT?: Count;
    /** number of volunteers who are present */
    TOT_VOL_IN?: Count;
    /** number of volunteers; if sent, the card shows this one */
    total_emp?: Count;
    total_prsnt?: Count;
  };
  /** the staff's attendance; replaces the staff in `counts` */
  emp_cnt?: { total_emp?: Count; total_prsnt?: Count };
  /** rows for the screen that the card opens */
  result?: object[] | null;
}

export interface SecretaryAttendanceCounts {
  scrtry_ttl: Count;
  scrtry_prsnt: Count;
  scrtry_absnt: Count;
  vlntr_ttl: Count;
  vlntr_prsnt: Count;
  vlntr_absnt: Count;
}

/** Attendance of the public health workers with one designation, such as drivers. */
export interface DesignationAttendanceRow {
  dsgn_nm?: string;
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
  lvl1_escld_ct: Count;
  lvl2_escld_ct: Count;
  lvl3_escld_ct: Count;
}

/** Numbers of unauthorised buildings. */
export interface ConstructionOptionCounts {
  total: Count;
  open: Count;
  closed: Count;
}

export interface CanteenOptionCounts {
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

/** Number of stray dogs. The server's field names are misleading. */
export interface AbcOptionCounts {
  /** all stray dogs, despite the key's name */
  strlzd_vcnated: Count;
  /** dogs that are sterilised and vaccinated */
  no_strlzd_vcnated: Count;
  /** dogs that still need to be sterilised and vaccinated */
  strilized: Count;
}

export interface VehicleOptionCounts {
  tot_veh: Count;
  active_veh_ct: Count;
  trvld_dist: Count;
}

export interface HouseholdSegregationOptionCounts {
  tot_hshlds_ct: Count;
  /** households whose waste was collected */
  clctd_hshlds_ct: Count;
  /** households whose waste was segregated */
  sgrtd_hshlds_ct: Count;
}

export interface SvmSegregationOptionCounts extends HouseholdSegregationOptionCounts {
  /** households whose waste wasn't collected */
  unclctd_hshlds_ct: Count;
  /** households whose waste wasn't segregated */
  unsgrtd_ct: Count;
  /** this and the next four are numbers of secretariats, not of households */
  svm_ct: Count;
  clctd_hshlds_svm: Count;
  unclctd_hshlds_svm: Count;
  sgrtd_hshlds_svm: Count;
  unsgrtd_hshlds_svm: Count;
}

/** Number of gates, and how many of them the waste collection has covered. */
export interface GateCoverageOptionCounts {
  /** number of gates of households */
  res_gts: Count;
  /** number of covered gates of households */
  res_cvrd: Count;
  /** number of gates of shops and offices */
  com_gts: Count;
  /** number of covered gates of shops and offices */
  com_cvrd: Count;
  tot_gtes?: Count;
  svm_nm?: string;
}

/** Amounts of one tax: row 0 is the property tax, row 1 the water tax. */
export interface TaxOptionCounts {
  ttl_hs_hld: Count;
  /** amounts due (`dmnd`) and collected (`clctn`); `arr`: arrears, `pnlty`: penalties */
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
  wste_typ_id: number;
  wste_typ_nm: string;
  /** received waste */
  gnrtd_wt: Count;
  prcsnd_wt: Count;
  unprcsd_wt: Count;
}
