/** An apartment building. */
export interface ApartmentItem {
  aprtmnt_id: number;
  /** name of the building */
  aprtmnt_nm: string;
  /** numbers of floors and flats */
  flrs_ct: number;
  flts_ct: number;
  /** id of the cluster that the building belongs to */
  tu_id: number;
}
