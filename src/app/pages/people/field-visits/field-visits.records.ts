import type { CommissionerVisitRow } from '@app/town/visit-classes';

export interface FieldVisit {
  /** date and time */
  date: string;
  /** addresses of the photos */
  attachments?: string[] | null;
  comment?: string;
  /** names of the inspected categories, such as "Parks, Schools" */
  ctgry_nm?: string;
  location?: VisitLocation;
}

export interface VisitLocation {
  latitude: number;
  longitude: number;
}

export interface NewVisit {
  /** the visit's number: 1 for the first visit */
  id: number;
  imageUrls: readonly string[];
  comment: string;
  /** date and time, as ISO text */
  date: string;
  location: VisitLocation;
  selectctgry: readonly VisitCategory['ctgry_id'][];
  pstn_id?: number;
}

export interface VisitCategory {
  ctgry_id: number | string;
  ctgry_nm: string;
}

/** A day on which the commissioner makes no visits. */
export interface UnavailableVisit {
  excptn_dt: string;
  /** why there are no visits */
  dscn_tx?: string;
}

/** One commissioner's visits on one day. */
export interface CmsnrVisitItem extends CommissionerVisitRow {
  ulb_id: number;
  /** name of the town or zone */
  ulb_nm: string;
  pstn_id: number;
  /** above 0 if the commissioner was away; `dscn_tx` says why */
  excptn_ky?: number | null;
  dscn_tx?: string | null;
}

/** Passed to the list of a commissioner's visits. */
export interface CommissionerVisitsParams {
  data: CmsnrVisitItem;
  /** as `2026-12-24` */
  date: string;
}
