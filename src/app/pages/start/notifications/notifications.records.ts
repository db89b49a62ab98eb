import type { Mark } from '@app/providers/api-service/session.records';
import type { BlackSpotSummary } from '@app/town/handed.records';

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
  lnch_pg_url: string | null;
  /** whether it has been read */
  rd_in?: Mark;
}

/** The black spot of a notice. It calls the status by another name. */
export interface BlackSpotNotice extends Omit<BlackSpotSummary, 'aprv_sts'> {
  qc_sts?: string;
}
