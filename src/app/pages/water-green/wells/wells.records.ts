import type { RecordWithPhotos } from '../places.records';

export interface PublicWellRow extends RecordWithPhotos {
  pblc_wl_id?: number;
  pblc_wl_nm: string;
  dpth?: number | string;
  prmtr?: number | string;
  /** what its water is used for */
  src_wtr_usd_as?: string;
  rmrks?: string;
}
