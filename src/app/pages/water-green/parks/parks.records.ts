import type { Photographed } from '../places.records';

/** A park as the server lists it; marks come in its own words. */
export interface ParkRow extends Photographed {
  prk_id?: number;
  /** name and status */
  prk_nm: string;
  prk_sts?: string;
  area?: number | string | null;
  /** whether it needs repairs, has gym and play equipment */
  rfrbshmnt_in?: string;
  gym_eqpmnt_in?: string;
  ply_eqpmnt_in?: string;
  rmrks?: string;
}
