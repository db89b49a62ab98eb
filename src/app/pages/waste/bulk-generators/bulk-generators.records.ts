/** A bulk waste generator: a hotel, a market, a large block of flats. */
export interface BwgRecord {
  bwg_id: number;
  /** name */
  bwg_nm: string;
  /** name of its type */
  bwg_ctgry_nm: string;
  /** about how many kilograms a day */
  aprx_wght: number | string;
  /** when it was recorded, ready to be shown */
  formatted_date: string;
  /** photos of the site and of its composting unit */
  ste_ur_tx?: string | null;
  unt_url_tx?: string | null;
}

/** What was reported on one. */
export interface BwgHistoryEntry {
  /** when, ready to be shown */
  formatted_date: string;
  /** whether it composts on site, in words */
  bwg_prctse_onlne_cmpst: string;
  /** kilograms of waste processed */
  wst_prcsd?: number | string | null;
}
