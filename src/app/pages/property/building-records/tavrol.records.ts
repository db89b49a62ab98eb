/** A building under construction, from the state's records system. */
export interface ConstructionRecord {
  rcrd_id?: number;
  ownr_nm?: string;
  strt_Dt?: string;
  cnstrctn_typ?: string;
  /** status: "Open" or "Closed" */
  sts_nm?: string;
  /** number of open records; only the first record contains it */
  open?: number;
  /** number of closed records; only the first record contains it */
  closed?: number;
  lat?: number | string;
  lng?: number | string;
  img1_url?: string;
  img2_url?: string;
  /** addresses of the notices, or "NO DATA" */
  notice1?: string;
  notice2?: string;
  /** dates of the notices, or "No data" */
  notice1_srvd_dt?: string;
  notice2_srvd_dt?: string;
}
