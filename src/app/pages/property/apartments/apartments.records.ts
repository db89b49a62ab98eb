/** An apartment building. */
export interface ApartmentItem {
  aprtmnt_id: number;
  /** name */
  aprtmnt_nm: string;
  /** floors and flats */
  flrs_ct: number;
  flts_ct: number;
  /** its cluster */
  tu_id: number;
}
