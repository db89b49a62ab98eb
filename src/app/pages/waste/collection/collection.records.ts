import type { SvmItem } from '@app/providers/api-service/session.records';
import type { FromCard } from '@app/town/handed.records';

/** Written as a number or as its digits. */
export type Count = number | string | null | undefined;

/** Gates of a secretariat: those that the collection has reached, and all. */
export interface GateCoverageCounts {
  svm_nm?: string;
  tot_gtes?: Count;
  /** of households */
  res_gts?: Count;
  res_cvrd?: Count;
  /** of shops and offices */
  com_gts?: Count;
  com_cvrd?: Count;
  /** its streets with their gates, where they come along */
  streetWiseGates?: CollectionStreet[] | null;
}

/** What screens about gates are opened with: the dashboard's card with its figures, or a secretariat. */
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
  /** household, shop, … */
  gte_ctgry_nm: string;
  /** number of its tag */
  rfid_tge_nu?: string | null;
  /** households behind it, and people */
  hse_hlds_ct: number;
  ppltn_ct: number;
}

/** A gate on one day. */
export interface GateDayCoverage {
  /** as it is written */
  day_dt: string;
  /** 1: reached */
  cvrd_sts_in?: number;
}

/** Households of a day, of a secretariat or of a town. */
export interface WasteSegregationRow {
  /** the day, or the town's name */
  clctn_dt: string;
  ulb_id: number | string;
  /** name of the secretariat */
  svm_nm?: string;
  tot_hshlds_ct?: number | string;
  /** whose waste was collected at the door, and was segregated */
  clctd_hshlds_ct?: number;
  sgrtd_hshlds_ct?: number;
}

/** What is entered for a day. */
export interface WasteSegregationEntry {
  /** `2026-12-24` */
  dt: string;
  /** households: all, those whose waste was collected, and was segregated */
  tot_hse_ct: number | string;
  cvrd_hse: number | string;
  seg_hse: number | string;
}
