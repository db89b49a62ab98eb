interface LocatedAsset {
  lat?: number;
  lng?: number;
  imageUrl?: string | null;
}

export interface FiltrationPlant extends LocatedAsset {
  ws_fltr_plnt_id: number;
  ws_fltr_plnt_nm: string;
  /** capacity in kilolitres */
  cpcty_ct: number;
}

/** A tank, fed by a filtration plant. */
export interface OverheadTank extends LocatedAsset {
  ws_oht_id: number;
  ws_oht_nm: string;
  ws_fltr_plnt_id: number;
  ws_fltr_plnt_nm?: string;
  cpcty_ct: number;
}

/** A household's tap, fed by a tank. */
export interface ConsumerTerminal extends LocatedAsset {
  ws_ct_id: number;
  /** house number */
  hshld_nu: string;
  ws_oht_id: number;
  ws_oht_nm?: string;
  ws_fltr_plnt_nm?: string;
}

export type EntityType = 'plant' | 'tank' | 'terminal';

export interface WaterTestRow {
  ws_qlty_rn_id: number;
  enty_id: number | string;
  enty_typ_txt: EntityType;
  ph_vl_ct?: number | null;
  /** chlorine in ppm */
  chlrn_vl_ct?: number | null;
  nts_txt?: string | null;
  /** when the water was tested */
  qlty_rn_ts?: string;
  img_url_txt?: string | null;
  crtd_ts?: string;
  ws_dvc_id?: number;
}
