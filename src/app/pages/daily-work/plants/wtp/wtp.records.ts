/** Readings that belong together, as a rule those of a few hours. It goes back to the server whole. */
export interface WTPParameterGroup {
  /** the hours, `06:00 - 10:00`, if it has any */
  hr_rge_nm?: string | null;
  parameters: WTPParameter[] | null;
  /** whether it was unfolded as it was sent */
  isExpanded?: boolean;
  /** whether somebody is done with it */
  saved?: boolean;
}

export interface WTPParameter {
  /** name */
  prmtr_nm: string;
  /** type */
  dta_type_nm: string;
  /** the usual reading */
  dflt_vle_tx?: string | null;
  /** the reading, or the id of what was chosen */
  valve?: number | string | null;
  optn_id?: number | string | null;
  radiooptions?: { optn_id: number | string; optn_nm: string }[] | null;
  attachments?: WTPAttachment[] | null;
}

/** A photo and where it was taken. */
interface WTPAttachment {
  fl_type: string;
  /** a data URL */
  base64: string;
  fl_name: string;
  lat?: number;
  lng?: number;
}
