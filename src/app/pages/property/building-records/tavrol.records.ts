/** A construction as the state's records system knows it. All texts are ready to be shown. */
export interface ConstructionRecord {
  rcrd_id?: number;
  /** owner */
  ownr_nm?: string;
  /** when it started */
  strt_Dt?: string;
  /** nature of the construction */
  cnstrctn_typ?: string;
  /** status: "Open" or "Closed" */
  sts_nm?: string;
  /** how many records are open and closed; only the first record tells */
  open?: number;
  closed?: number;
  lat?: number | string;
  lng?: number | string;
  /** addresses of the photos */
  img1_url?: string;
  img2_url?: string;
  /** addresses of the notices, else "NO DATA" */
  notice1?: string;
  notice2?: string;
  /** when they were issued, else "No data" */
  notice1_srvd_dt?: string;
  notice2_srvd_dt?: string;
}
