/** An apartment building. */
export interface ApartmentItem {
  aprtmnt_id: number;
  aprtmnt_nm: string;
  flrs_ct: number;
  flts_ct: number;
  /** id of the part of the secretariat in which the building lies */
  tu_id: number;
}
