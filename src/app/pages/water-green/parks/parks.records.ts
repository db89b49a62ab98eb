import type { RecordWithPhotos } from '../places.records';

/** A park in the server's list. Yes/no answers are texts, such as "Yes". */
export interface ParkRow extends RecordWithPhotos {
  prk_id?: number;
  prk_nm: string;
  prk_sts?: string;
  area?: number | string | null;
  rfrbshmnt_in?: string;
  gym_eqpmnt_in?: string;
  ply_eqpmnt_in?: string;
  rmrks?: string;
}
