import type { Flag } from '@app/providers/api-service/session.records';

/** A storm water drain. */
export interface SwdPoint {
  swd_id: number;
  /** name of its location */
  lctn_nm: string;
  /** whether a mesh or net is fixed: "Yes" or "No" */
  msh_nt_fx_in_txt?: string;
  /** when the drain was recorded */
  i_ts: string;
}

/** A drain at the time of a report. */
export interface SwdHistoryRow extends Partial<SwdPoint> {
  /** whether the secretariat has a storm water drain: "Yes" or "No" */
  is_swd_exists_in_txt?: string;
  /** 1: a mesh or net is fixed, 2: none */
  msh_nt_fx_in?: Flag;
  /** photos before and after the mesh or net was fixed */
  bfr_nt_fx_url_tx?: string | null;
  aftr_nt_fx_url_tx?: string | null;
}
