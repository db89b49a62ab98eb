import { Outline } from './outline';

/** The stored outline of a property. */
export interface BoundaryRow {
  /** id of the map element with the outline */
  elmnt_id?: number | string | null;
  /** the outline, as JSON text */
  bndry_jsn?: string | null;
}

/** The outline of a neighbouring property, or of the property itself. */
export interface NearbyRow extends BoundaryRow {
  /** name of the map element */
  elmnt_nm?: string | null;
  /** id and number of the property */
  asmnt_id?: number | string | null;
  asmnt_nu?: string | null;
  /** second outline of the property; new outlines may overlap it */
  coordinates?: Outline | null;
}

/** The body of the request that saves an outline. */
export interface BoundaryPost {
  boundary_coordinates: Outline;
  /** area in square metres */
  boundary_area: number;
  asmnt_id?: string;
  aprtmnt_id?: string;
  elmnt_id: number | string | null;
}
