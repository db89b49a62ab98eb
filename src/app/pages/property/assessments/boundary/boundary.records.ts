import { Outline } from './outline';

/** The stored outline of a property. */
export interface BoundaryRow {
  /** id of the map element with the outline */
  elmnt_id?: number | string | null;
  /** the outline, as JSON text */
  bndry_jsn?: string | null;
}

/** An outline near the property. The list may also contain the property's own. */
export interface NearbyRow extends BoundaryRow {
  /** name */
  elmnt_nm?: string | null;
  /** the property that it belongs to: id and number */
  asmnt_id?: number | string | null;
  asmnt_nu?: string | null;
  /** another outline, which is only shown: new ones may overlap it */
  coordinates?: Outline | null;
}

/** The body of the request that saves an outline. */
export interface BoundaryPost {
  boundary_coordinates: Outline;
  /** in square metres */
  boundary_area: number;
  asmnt_id?: string;
  aprtmnt_id?: string;
  elmnt_id: number | string | null;
}
