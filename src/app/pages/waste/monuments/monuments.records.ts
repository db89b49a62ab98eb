import type { Mark } from '@app/providers/api-service/session.records';

export interface Monument {
  mnmnt_id: number;
  mnmnt_nm: string;
}

/** A day of a monument: read only, or open for its weight. */
export interface MonumentDay {
  /** as the server identifies it */
  dt: string;
  frmtd_dt: string;
  day_nm: string;
  procsd_in: Mark;
  edit_in: Mark;
  rcvd_wt?: number | string | null;
}
