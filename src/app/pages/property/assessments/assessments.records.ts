import type { Outline } from './boundary/outline';

export type Id = number | string;

/** A property, as lists show it. */
export interface AssessmentRow {
  asmnt_id?: Id | null;
  asmnt_nu?: Id | null;
  /** id of the household */
  hh_id?: Id | null;
  asmnt_usg_nm?: string | null;
  /** id of the property's outline on the map */
  elmnt_id?: Id | null;
  /** whether the property is taxed too low */
  undr_asd_in?: Id | null;
  /** whether the property isn't taxed at all */
  unasd_in?: Id | null;
}

export interface Owner {
  ownr_id?: Id | null;
  aadhaar_nu?: string | null;
  ownr_nm?: string | null;
  ph_nu?: string | null;
}

export interface Attachment {
  atcht_url_tx?: string | null;
  file_url?: string | null;
}

export interface Assessment extends AssessmentRow {
  /** id of the building, if the property is a flat */
  aprtmnt_id?: Id | null;
  hs_nu?: string | null;
  adrs_txt?: string | null;
  flr_ct?: Id | null;
  /** area of the site, in square metres */
  site_extnt_ct?: Id | null;
  /** area of the plinth, in square metres */
  plnth_ara_ct?: Id | null;
  lat?: Id | null;
  lng?: Id | null;
  asmnt_usg_id?: Id | null;
  asmnt_wrd_id?: Id | null;
  asmnt_wrd_nm?: string | null;
  asmnt_blck_id?: Id | null;
  blck_nm?: string | null;
  asmnt_lclty_id?: Id | null;
  lclty_nm?: string | null;
  asmnt_admn_wrd_id?: Id | null;
  asmnt_admn_wrd_nu?: Id | null;
  owners?: Owner[] | null;
  attachments?: Attachment[] | null;
  boundary_coordinates?: Outline | null;
}

/** A building with several flats, or a group of houses. */
export interface Apartment {
  aprtmnt_id?: Id | null;
  aprtmnt_nm?: string | null;
  adrs_txt?: string | null;
  dscrptn_txt?: string | null;
  /** "apartment" or "group_house" */
  prprty_typ?: string | null;
  prprty_typ_nm?: string | null;
  flrs_ct?: Id | null;
  flts_ct?: Id | null;
  /** id of the building's outline on the map */
  elmnt_id?: Id | null;
  image?: string | null;
  coordinates?: { lat?: Id | null; lng?: Id | null } | null;
}

export interface Road {
  rd_id: Id;
  rd_nm: string;
}
