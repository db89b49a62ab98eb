import type { SvmItem } from '@app/providers/api-service/session.records';
import type { DashboardCardData } from '@app/town/screen-params.records';

export type CountFromServer = number | string | null | undefined;

/** A secretariat's gates: how many there are, and how many the waste collection has covered. */
export interface GateCoverageCounts {
  svm_nm?: string;
  tot_gtes?: CountFromServer;
  /** number of gates of households */
  res_gts?: CountFromServer;
  /** number of covered gates of households */
  res_cvrd?: CountFromServer;
  /** number of gates of shops and offices */
  com_gts?: CountFromServer;
  /** number of covered gates of shops and offices */
  com_cvrd?: CountFromServer;
  streetWiseGates?: CollectionStreet[] | null;
}

/** The record passed to the screen that lists a secretariat's gates. */
export interface SecretariatGates extends DashboardCardData<GateCoverageCounts[]> {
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
  /** number of households behind the gate */
  hse_hlds_ct: number;
  /** number of people behind the gate */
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
  tot_hse_ct: number | string;
  /** households whose waste was collected */
  cvrd_hse: number | string;
  /** households whose waste was sorted */
  seg_hse: number | string;
}
