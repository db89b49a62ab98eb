/** An apartment building. */
export interface ApartmentItem {
  aprtmnt_id: number;
  /** name */
  aprtmnt_nm: string;
  /** numbers of floors and flats */
  flrs_ct: number;
  flts_ct: number;
  /** id of its cluster */
  tu_id: number;
}
