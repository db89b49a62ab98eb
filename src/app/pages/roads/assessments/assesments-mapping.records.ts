/** A property assessment, and the road that it lies on. */
export interface AssessmentMappingRow {
  /** the row's number in the server's list, from 1 */
  sno: number;
  asmnt_id: number;
  asmnt_nu: string | number;
  /** door number */
  dr_nu?: string | number | null;
  /** name and phone number of the owner */
  ownr_nm?: string;
  mbl_nu?: string;
  /** name of its road */
  rdnm?: string | null;
}

/** Numbers of assessments in a secretariat: all, those with a road, and those without one. */
export interface AssessmentMappingCounts {
  countasmntid?: number;
  wthrdnmcnt?: number;
  wthoutrdnmcnt?: number;
}

export interface MappingRoad {
  rd_id: number;
  /** the road's name: the server uses one of these two keys */
  ulb_nmc?: string;
  rd_nm?: string;
}

/** The body of the request that assigns a road to one assessment, or to several. */
export interface RoadMappingUpdate {
  asmnt: number | readonly number[];
  road: string;
  code: 'single' | 'mltpl';
}
