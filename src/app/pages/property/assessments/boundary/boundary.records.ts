import { Outline } from './outline';

/** The stored outline of a property. */
export interface BoundaryRow {
  /** id of the map element with the outline */
  elmnt_id?: number | string | null;
  /** the outline, as JSON text */
  bndry_jsn?: string | null;
}

/** The outline of a neighbouring property. The server's list may also contain the property itself. */
export interface NearbyRow extends BoundaryRow {
  /** name of the map element */
  elmnt_nm?: string | null;
  /** id and number of the property that the outline belongs to */
  asmnt_id?: number | string | null;
  asmnt_nu?: string | null;
  /** a second outline of the property. The map shows it, but new outlines may overlap it */
  coordinates?: Outline | null;
}

/** The body of the request that saves an outline. */
export interface BoundaryPost {
  boundary_coordinates: Outline;
  /** area inside the outline, in square metres */
  boundary_area: number;
  asmnt_id?: string;
  aprtmnt_id?: string;
  elmnt_id: number | string | null;
}
