/** A property assessment and its road. */
export interface AssessmentMappingRow {
  /** row number in the server's list, from 1 */
  sno: number;
  asmnt_id: number;
  asmnt_nu: string | number;
  /** door number */
  dr_nu?: string | number | null;
  ownr_nm?: string;
  mbl_nu?: string;
  rdnm?: string | null;
}

/** Numbers of assessments: all, with a road, and without one. */
export interface AssessmentMappingCounts {
  countasmntid?: number;
  wthrdnmcnt?: number;
  wthoutrdnmcnt?: number;
}

export interface MappingRoad {
  rd_id: number;
  /** name of the road; the server uses either key */
  ulb_nmc?: string;
  rd_nm?: string;
}

export interface RoadMappingUpdate {
  asmnt: number | readonly number[];
  road: string;
  code: 'single' | 'mltpl';
}
