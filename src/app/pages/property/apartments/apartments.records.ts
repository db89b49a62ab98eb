/** An apartment building. */
export interface ApartmentItem {
  aprtmnt_id: number;
  aprtmnt_nm: string;
  flrs_ct: number;
  flts_ct: number;
  /** id of the building's cluster */
  tu_id: number;
}
