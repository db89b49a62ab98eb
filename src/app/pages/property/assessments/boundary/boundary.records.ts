import { Outline } from './outline';

/** The outline of a property on record. */
export interface BoundaryRow {
  /** the map's element that holds it */
  elmnt_id?: number | string | null;
  /** the outline, as JSON text */
  bndry_jsn?: string | null;
}

/** An outline near the property; the property's own may be among them. */
export interface NearbyRow extends BoundaryRow {
  /** name */
  elmnt_nm?: string | null;
  /** whose it is */
  asmnt_id?: number | string | null;
  asmnt_nu?: string | null;
  /** An outline that is only shown. */
  coordinates?: Outline | null;
}

/** What is saved. */
export interface BoundaryPost {
  boundary_coordinates: Outline;
  /** in square metres */
  boundary_area: number;
  asmnt_id?: string;
  aprtmnt_id?: string;
  elmnt_id: number | string | null;
}
