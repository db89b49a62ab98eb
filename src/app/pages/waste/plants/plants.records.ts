/** A town's waste at a plant, today. */
export interface UlbWaste {
  ulb_id: number;
  ulb_nm: string;
  /** received and processed today, and what is left */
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

/** A processing plant as lists have it. It travels whole. */
export interface PlantRecord extends Partial<UlbWaste> {
  plnt_id: number;
  plnt_nm: string;
  /** 1 solid waste, 2 old waste at a dumpsite, 3 liquid waste */
  plnt_ctgry_id: number;
  plnt_type_id?: number;
  plnt_type_nm?: string;
  wste_typ_id?: number;
  wste_typ_nm?: string;
  /** the unit of its weights */
  wste_unt_nm?: string | null;
  /** capacity */
  cpcty_ct?: number;
  /** 1: still being built */
  cnstrctn_in?: number;
  /** day of its last entry, as the server writes it */
  gntd_dt?: string | null;
  options?: WasteOption[] | null;
}

/** All that is known of a plant. */
export interface PlantDetails extends Omit<PlantRecord, 'options'> {
  adrs_tx?: string;
  plnt_dscn_tx?: string;
  eml_tx?: string;
  /** how far from the town */
  dstnce_fm_ulm_ct?: number;
  /** technician and person in charge: name and phone */
  tchn_cntct_nm?: string;
  tchn_mble_ph?: number | string;
  cntct_nm?: string;
  cntct_ph?: number | string;
  /** its photos, each with its address or the picture itself */
  attachments?: { base64: string }[] | null;
  /** the towns that bring their waste */
  ulb_ftls?: UlbWaste[] | null;
}

/** A day's weights. */
export interface DayRecord {
  /** DD-MM-YYYY, and the weekday */
  frmtd_dt: string;
  day_nm: string;
  /** 0: nothing was entered */
  procsd_in: number;
  /** how many towns were entered */
  ulb_ct?: number;
  gnrtd_wt?: number;
  prcsnd_wt?: number;
  unprcsd_wt?: number;
}

export interface WasteType {
  wste_typ_id: number;
  wste_typ_nm: string;
}

/** The state's plants of one type. */
export interface PlantType extends Partial<UlbWaste> {
  plnt_type_nm: string;
  hndlr_tx: string;
}

/** ... and of one category. */
export interface DepartmentSummary {
  plnt_ctgry_id: number;
  plnt_ctgry_nm: string;
  options:
    | {
        wste_typ_nm: string;
        /** unit */
        wste_unt_nm?: string | null;
        plants: PlantType[] | null;
      }[]
    | null;
}
