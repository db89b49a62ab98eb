import type { RecordWithPhotos } from '../places.records';

/** A lake, pond or tank. Yes/no answers are texts, such as "Yes". */
export interface WaterBodyRow extends RecordWithPhotos {
  wtr_bdy_id?: number;
  wtr_bdy_nm: string;
  area?: number | string;
  encroachments?: string;
  inlt?: number | string;
  outlt?: number | string;
  /** what its water is used for */
  wtr_utlty?: string;
  /** whether the water body is being restored */
  wtr_bdy_jvtn?: string;
  rmrks?: string;
}
