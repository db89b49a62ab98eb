/** A town's waste at a plant, with today's weights. */
export interface UlbWaste {
  ulb_id: number;
  ulb_nm: string;
  /** weights: received today, processed today, and still unprocessed */
  tdy_gnrtd_wt_ct?: number;
  tdy_prcsnd_wt_ct?: number;
  unprcsd_wt?: number;
}

/** Today's weights of one kind of waste. */
export interface WasteOption {
  wste_typ_nm: string;
  gnrtd_wt?: number;
  prcsnd_wt?: number;
  unprcsd_wt?: number;
}

/** A row in a list of processing plants. Screens pass it on whole, including fields that aren't declared here. */
export interface PlantRecord extends Partial<UlbWaste> {
  plnt_id: number;
  plnt_nm: string;
  /** category: 1 solid waste, 2 old waste at a dumpsite, 3 liquid waste */
  plnt_ctgry_id: number;
  plnt_type_id?: number;
  plnt_type_nm?: string;
  wste_typ_id?: number;
  wste_typ_nm?: string;
  /** unit of the weights */
  wste_unt_nm?: string | null;
  /** capacity */
  cpcty_ct?: number;
  /** 1: still being built */
  cnstrctn_in?: number;
  /** date of the last entry, formatted for the user */
  gntd_dt?: string | null;
  options?: WasteOption[] | null;
}

/** A plant's full record. */
export interface PlantDetails extends Omit<PlantRecord, 'options'> {
  adrs_tx?: string;
  plnt_dscn_tx?: string;
  eml_tx?: string;
  /** distance from the town in km */
  dstnce_fm_ulm_ct?: number;
  /** technician and person in charge: name and phone */
  tchn_cntct_nm?: string;
  tchn_mble_ph?: number | string;
  cntct_nm?: string;
  cntct_ph?: number | string;
  /** photos: each is an address, or the photo itself as a data URL */
  attachments?: { base64: string }[] | null;
  /** the towns that bring their waste to the plant */
  ulb_ftls?: UlbWaste[] | null;
}

/** The weights of a plant's waste on one day. */
export interface DayRecord {
  /** date as `24-12-2026`, and the weekday */
  frmtd_dt: string;
  day_nm: string;
  /** 0: no weights were entered for this day */
  procsd_in: number;
  /** number of towns whose weights were entered */
  ulb_ct?: number;
  gnrtd_wt?: number;
  prcsnd_wt?: number;
  unprcsd_wt?: number;
}

export interface WasteType {
  wste_typ_id: number;
  wste_typ_nm: string;
}

/** All plants of one type in the state, with their total weights. */
export interface PlantType extends Partial<UlbWaste> {
  plnt_type_nm: string;
  hndlr_tx: string;
}

/** All plants of one category in the state, grouped by kind of waste. */
export interface DepartmentSummary {
  plnt_ctgry_id: number;
  plnt_ctgry_nm: string;
  options:
    | {
        wste_typ_nm: string;
        /** unit of the weights */
        wste_unt_nm?: string | null;
        plants: PlantType[] | null;
      }[]
    | null;
}
