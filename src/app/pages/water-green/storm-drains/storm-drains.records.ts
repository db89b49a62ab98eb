import type { Mark } from '@app/providers/api-service/session.records';

/** A point of the storm water drains, as the list has it. */
export interface SwdPoint {
  swd_id: number;
  /** name of its place */
  lctn_nm: string;
  /** whether meshes or nets are fixed, in words */
  msh_nt_fx_in_txt?: string;
  /** when it was recorded */
  i_ts: string;
}

/** How a point was at a time. */
export interface SwdHistoryRow extends Partial<SwdPoint> {
  /** whether the secretariat has a storm water drain, in words */
  is_swd_exists_in_txt?: string;
  /** 1: meshes or nets are fixed, 2: they aren't */
  msh_nt_fx_in?: Mark;
  /** photos before and after they were fixed */
  bfr_nt_fx_url_tx?: string | null;
  aftr_nt_fx_url_tx?: string | null;
}
