import type { SvmItem } from '@app/providers/api-service/session.records';
import type { FromCard } from '@app/town/handed.records';

/** A count: the server sends some as texts. */
export type Count = number | string | null | undefined;

/** The number of gates in a secretariat, and how many of them the waste collection has covered. */
export interface GateCoverageCounts {
  svm_nm?: string;
  tot_gtes?: Count;
  /** gates of households: all, and those that are covered */
  res_gts?: Count;
  res_cvrd?: Count;
  /** gates of shops and offices: all, and those that are covered */
  com_gts?: Count;
  com_cvrd?: Count;
  /** the secretariat's streets with their gates; missing in some replies */
  streetWiseGates?: CollectionStreet[] | null;
}

/** The record that opens a screen about gates: it contains the figures of a dashboard card, or a secretariat. */
export interface GatesOf extends FromCard<GateCoverageCounts[]> {
  svm?: SvmItem;
}

export interface CollectionStreet {
  strt_id: number;
  strt_nm: string;
  gates?: CollectionGate[] | null;
}

export interface CollectionGate {
  gte_id: number;
  /** house number */
  gte_hse_nu: string;
  /** type: household, shop, … */
  gte_ctgry_nm: string;
  /** number of its tag */
  rfid_tge_nu?: string | null;
  /** number of households and of people behind the gate */
  hse_hlds_ct: number;
  ppltn_ct: number;
}

/** Whether the waste collection has covered a gate on one day. */
export interface GateDayCoverage {
  /** date, formatted for the user */
  day_dt: string;
  /** 1: covered */
  cvrd_sts_in?: number;
}

/** The numbers of households with collected and segregated waste: of a day, a secretariat or a town. */
export interface WasteSegregationRow {
  /** the date; in a list of towns, the town's name */
  clctn_dt: string;
  ulb_id: number | string;
  /** name of the secretariat */
  svm_nm?: string;
  tot_hshlds_ct?: number | string;
  /** households whose waste was collected, and those whose waste was segregated */
  clctd_hshlds_ct?: number;
  sgrtd_hshlds_ct?: number;
}

/** The numbers of households that the user enters for a day. */
export interface WasteSegregationEntry {
  /** `2026-12-24` */
  dt: string;
  /** all households, those whose waste was collected, and those whose waste was segregated */
  tot_hse_ct: number | string;
  cvrd_hse: number | string;
  seg_hse: number | string;
}
