import type { Photographed } from '../places.records';

/** A lake, pond or tank as the server lists it; marks come in its own words. */
export interface WaterBodyRow extends Photographed {
  wtr_bdy_id?: number;
  /** name */
  wtr_bdy_nm: string;
  area?: number | string;
  encroachments?: string;
  /** how many inlets and outlets */
  inlt?: number | string;
  outlt?: number | string;
  /** what its water serves for */
  wtr_utlty?: string;
  /** whether it is being restored */
  wtr_bdy_jvtn?: string;
  rmrks?: string;
}
