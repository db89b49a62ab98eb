import type { CommissionerVisitRow } from '@app/town/visit-classes';

/** One visit of a commissioner, as the server lists it. */
export interface FieldVisit {
  /** date and time */
  date: string;
  /** addresses of its photos */
  attachments?: string[] | null;
  comment?: string;
  /** what was visited, written out */
  ctgry_nm?: string;
  location?: VisitPosition;
}

export interface VisitPosition {
  latitude: number;
  longitude: number;
}

/** A visit as it is sent. */
export interface NewVisit {
  /** how many there are, and one */
  id: number;
  /** addresses of its photos */
  imageUrls: readonly string[];
  comment: string;
  /** date and time, as ISO text */
  date: string;
  location: VisitPosition;
  /** ids of what was ticked */
  selectctgry: readonly VisitCategory['ctgry_id'][];
  pstn_id?: number;
}

/** What can be ticked for a visit. */
export interface VisitCategory {
  ctgry_id: number | string;
  ctgry_nm: string;
}

/** A day on which the commissioner visits nothing, and why. */
export interface UnavailableVisit {
  excptn_dt: string;
  dscn_tx?: string;
}

/** One commissioner's day in the state's summary. */
export interface CmsnrVisitItem extends CommissionerVisitRow {
  ulb_id: number;
  /** name of the town or zone */
  ulb_nm: string;
  pstn_id: number;
  /** above 0: leave or another exception, described by the text after it */
  excptn_ky?: number | null;
  dscn_tx?: string | null;
}

/** What a commissioner's visits are opened with; the day is `2026-12-24`. */
export interface VisitsOf {
  data: CmsnrVisitItem;
  date: string;
}
