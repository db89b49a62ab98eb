/** A building under construction, from the state's records system. Dates are already formatted. */
export interface ConstructionRecord {
  rcrd_id?: number;
  ownr_nm?: string;
  /** date on which the construction started */
  strt_Dt?: string;
  /** nature of the construction */
  cnstrctn_typ?: string;
  /** status: "Open" or "Closed" */
  sts_nm?: string;
  /** numbers of all open and all closed records; only the first record has them */
  open?: number;
  closed?: number;
  lat?: number | string;
  lng?: number | string;
  /** addresses of the photos */
  img1_url?: string;
  img2_url?: string;
  /** addresses of the notices; "NO DATA" if there is none */
  notice1?: string;
  notice2?: string;
  /** dates of the notices; "No data" if unknown */
  notice1_srvd_dt?: string;
  notice2_srvd_dt?: string;
}
