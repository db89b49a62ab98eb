/** An apartment building. */
export interface ApartmentItem {
  aprtmnt_id: number;
  /** name of the building */
  aprtmnt_nm: string;
  /** numbers of floors and flats */
  flrs_ct: number;
  flts_ct: number;
  /** id of the building's cluster */
  tu_id: number;
}
