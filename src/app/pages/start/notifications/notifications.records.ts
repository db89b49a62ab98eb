import { Mark } from '@app/providers/api-service/session.records';

/** A notice about a ticket or a black spot. */
export interface NotificationItem {
  ntfy_id: number | string;
  /** title */
  ntfy_hdr: string;
  /** time, as it is shown */
  ntfctn_ts: string;
  /** text */
  ntfy_bdy: string;
  /** what it is about: a ticket, or a black spot */
  tckt_id?: number | string | null;
  blck_spt_id?: number | string | null;
  /** address of the screen that shows it */
  lnch_pg_url: string;
  /** whether it has been read */
  rd_in?: Mark;
}

/** The black spot of a notice. */
export interface BlackSpotNotice {
  blck_spt_id: number;
  /** code */
  blck_spt_cd: string;
  /** category */
  blck_spt_ctgry_nm: string;
  /** road */
  rd_nm: string;
  /** landmark */
  lndmrk_tx?: string;
  /** when it was sent in, and first recorded */
  sbmt_ts: string;
  crte_ts: string;
  lat: number;
  lng: number;
  /** who recorded it, and the phone number */
  crte_by: string;
  mble_ph?: string;
  svm_id: number;
  /** what the user may do with it */
  blck_spt_edt_in?: Mark;
  blck_spt_dlte_in?: Mark;
  /** status of its quality check */
  qc_sts?: string;
}
