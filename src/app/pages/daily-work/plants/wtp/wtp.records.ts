/** Readings of a few hours. The app sends back all fields, even those not declared here. */
export interface WTPParameterGroup {
  /** hours, such as `06:00 - 10:00` */
  hr_rge_nm?: string | null;
  parameters: WTPParameter[] | null;
  /** whether the group was expanded when the readings were last sent */
  isExpanded?: boolean;
  /** whether a user has tapped "save" for this group */
  saved?: boolean;
}

export interface WTPParameter {
  prmtr_nm: string;
  /** data type, such as `Decimal` */
  dta_type_nm: string;
  /** default reading */
  dflt_vle_tx?: string | null;
  /** the reading */
  valve?: number | string | null;
  /** id of the chosen option */
  optn_id?: number | string | null;
  radiooptions?: { optn_id: number | string; optn_nm: string }[] | null;
  attachments?: WTPAttachment[] | null;
}

interface WTPAttachment {
  fl_type: string;
  /** the image as a data URL */
  base64: string;
  fl_name: string;
  lat?: number;
  lng?: number;
}
