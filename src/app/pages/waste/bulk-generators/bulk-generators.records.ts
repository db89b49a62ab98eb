/** A bulk waste generator, such as a hotel or a market. */
export interface BwgRecord {
  bwg_id: number;
  bwg_nm: string;
  /** type, such as "Hotel" */
  bwg_ctgry_nm: string;
  /** approximate kilograms of waste a day */
  aprx_wght: number | string;
  /** when the generator was added */
  formatted_date: string;
  /** photos of the site and of its composting unit */
  ste_ur_tx?: string | null;
  unt_url_tx?: string | null;
}

/** A report on a bulk waste generator. */
export interface BwgHistoryEntry {
  formatted_date: string;
  /** whether it composts its waste on site, in words */
  bwg_prctse_onlne_cmpst: string;
  /** kilograms of waste processed */
  wst_prcsd?: number | string | null;
}
