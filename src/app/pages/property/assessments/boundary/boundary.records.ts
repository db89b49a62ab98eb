import { Outline } from './outline';

/** The stored outline of a property. */
export interface BoundaryRow {
  elmnt_id?: number | string | null;
  /** the outline, as JSON text */
  bndry_jsn?: string | null;
}

/** The outline of a neighbouring property, or of the property itself. */
export interface NearbyRow extends BoundaryRow {
  /** name to show on the map, such as the name of a shop */
  elmnt_nm?: string | null;
  asmnt_id?: number | string | null;
  asmnt_nu?: string | null;
  /** an outline that is only shown on the map: new outlines may overlap it */
  coordinates?: Outline | null;
}

export interface BoundaryRequest {
  boundary_coordinates: Outline;
  /** in square metres */
  boundary_area: number;
  asmnt_id?: string;
  aprtmnt_id?: string;
  elmnt_id: number | string | null;
}
