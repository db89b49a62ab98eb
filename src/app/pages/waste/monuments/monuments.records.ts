import type { Flag } from '@app/providers/api-service/session.records';

export interface Monument {
  mnmnt_id: number;
  mnmnt_nm: string;
}

export interface MonumentDay {
  dt: string;
  frmtd_dt: string;
  day_nm: string;
  /** whether the weight was entered */
  procsd_in: Flag;
  /** whether the user can enter the weight */
  edit_in: Flag;
  /** weight in metric tons */
  rcvd_wt?: number | string | null;
}
