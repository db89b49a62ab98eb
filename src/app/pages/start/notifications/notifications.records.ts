import type { Flag } from '@app/providers/api-service/session.records';
import type { BlackSpotSummary } from '@app/town/screen-params.records';

/** A push notification about a ticket or a black spot. */
export interface NotificationItem {
  ntfy_id: number | string;
  ntfy_hdr: string;
  ntfctn_ts: string;
  ntfy_bdy: string;
  tckt_id?: number | string | null;
  blck_spt_id?: number | string | null;
  /** address of the screen for the ticket or the black spot */
  lnch_pg_url: string | null;
  /** whether the user has read the push notification */
  rd_in?: Flag;
}

/** The black spot of a push notification. Here, the server calls its status `qc_sts`, not `aprv_sts`. */
export interface BlackSpotNotice extends Omit<BlackSpotSummary, 'aprv_sts'> {
  qc_sts?: string;
}
