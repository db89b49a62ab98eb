import type { SvmItem } from '@app/providers/api-service/session.records';
import type { FromCard } from '@app/town/handed.records';

export type Count = number | string | null | undefined;

/** A secretariat's gates: how many there are, and how many the waste collection has covered. */
export interface GateCoverageCounts {
  svm_nm?: string;
  tot_gtes?: Count;
  /** gates of households: all and covered */
  res_gts?: Count;
  res_cvrd?: Count;
  /** gates of shops and offices: all and covered */
  com_gts?: Count;
  com_cvrd?: Count;
  streetWiseGates?: CollectionStreet[] | null;
}

/** Passed to the screen about gates: the figures of a dashboard card, or a secretariat. */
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
  /** number of the gate's tag */
  rfid_tge_nu?: string | null;
  /** numbers of households and people behind the gate */
  hse_hlds_ct: number;
  ppltn_ct: number;
}

export interface GateDayCoverage {
  day_dt: string;
  /** 1: the waste collectors have scanned the gate's tag */
  cvrd_sts_in?: number;
}

/** Numbers of households with collected and segregated waste. */
export interface WasteSegregationRow {
  /** the date, or the town's name in a list of towns */
  clctn_dt: string;
  ulb_id: number | string;
  svm_nm?: string;
  tot_hshlds_ct?: number | string;
  clctd_hshlds_ct?: number;
  sgrtd_hshlds_ct?: number;
}

/** The counts of households that the user enters for a day. */
export interface WasteSegregationEntry {
  /** a date such as `2026-12-24` */
  dt: string;
  /** households: all, with collected waste, and with segregated waste */
  tot_hse_ct: number | string;
  cvrd_hse: number | string;
  seg_hse: number | string;
}
