/** A town's waste at a plant, with today's weights. */
export interface UlbWaste {
  ulb_id: number;
  ulb_nm: string;
  /** weight of the waste received today */
  tdy_gnrtd_wt_ct?: number;
  tdy_prcsnd_wt_ct?: number;
  unprcsd_wt?: number;
}

/** Today's weights of one kind of waste. */
export interface WasteTypeWeights {
  wste_typ_nm: string;
  gnrtd_wt?: number;
  prcsnd_wt?: number;
  unprcsd_wt?: number;
}

export interface PlantRecord extends Partial<UlbWaste> {
  plnt_id: number;
  plnt_nm: string;
  /** 1 solid waste, 2 old waste at a dumpsite, 3 liquid waste */
  plnt_ctgry_id: number;
  plnt_type_id?: number;
  plnt_type_nm?: string;
  wste_typ_id?: number;
  wste_typ_nm?: string;
  /** unit of the weights */
  wste_unt_nm?: string | null;
  cpcty_ct?: number;
  /** 1: still being built */
  cnstrctn_in?: number;
  /** date of the last entry */
  gntd_dt?: string | null;
  options?: WasteTypeWeights[] | null;
}

export interface PlantDetails extends Omit<PlantRecord, 'options'> {
  adrs_tx?: string;
  plnt_dscn_tx?: string;
  eml_tx?: string;
  /** distance from the town in km */
  dstnce_fm_ulm_ct?: number;
  /** name of the technician */
  tchn_cntct_nm?: string;
  tchn_mble_ph?: number | string;
  /** name of the person in charge */
  cntct_nm?: string;
  cntct_ph?: number | string;
  /** photos, each as an address or a data URL */
  attachments?: { base64: string }[] | null;
  /** towns that bring their waste to the plant */
  ulb_ftls?: UlbWaste[] | null;
}

/** A plant's weights on one day. */
export interface PlantDay {
  /** date, such as `24-12-2026` */
  frmtd_dt: string;
  day_nm: string;
  /** 0: no weights entered */
  procsd_in: number;
  /** number of towns whose weights are entered */
  ulb_ct?: number;
  gnrtd_wt?: number;
  prcsnd_wt?: number;
  unprcsd_wt?: number;
}

export interface WasteType {
  wste_typ_id: number;
  wste_typ_nm: string;
}

/** The state's plants of one type, with their total weights. */
export interface PlantType extends Partial<UlbWaste> {
  plnt_type_nm: string;
  hndlr_tx: string;
}

/** The state's plants of one category, by kind of waste. */
export interface CategorySummary {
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
