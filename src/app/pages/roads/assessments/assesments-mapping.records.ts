/** A property assessment, and the road that it lies on. */
export interface AssessmentMappingRow {
  /** its place in the server's list */
  sno: number;
  asmnt_id: number;
  /** number */
  asmnt_nu: string | number;
  /** door */
  dr_nu?: string | number | null;
  /** owner, and the owner's phone */
  ownr_nm?: string;
  mbl_nu?: string;
  /** road */
  rdnm?: string | null;
}

/** Assessments of a secretariat: all, with a road, without one. */
export interface AssessmentMappingCounts {
  countasmntid?: number;
  wthrdnmcnt?: number;
  wthoutrdnmcnt?: number;
}

export interface MappingRoad {
  rd_id: number;
  /** name, under either key */
  ulb_nmc?: string;
  rd_nm?: string;
}

/** Of one assessment, or of several. */
export interface RoadMappingUpdate {
  asmnt: number | readonly number[];
  road: string;
  code: 'single' | 'mltpl';
}
