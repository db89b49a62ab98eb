/** A figure as the server sends it, or nothing. */
type Sum = number | string | null;

/** Result sets of the whole programme, by their places: potholes, roads, three that nobody reads, assets. */
export type ProgrammeCounts = readonly (readonly Readonly<Record<string, Sum>>[])[];

/** Places for the public; a part may be missing. */
export interface AmenityCounts {
  parks?: { ttl_prk_cnt?: Sum };
  waterBodies?: { ttl_wtr_bdy_cnt?: Sum };
  publicWells?: { ttl_pblc_wl_cnt?: Sum };
}

export interface Town {
  ulb_id?: number | string;
  ulb_nm?: string;
}

/** A row of figures: of a town, or of a secretariat in it. */
export interface PlaceRow extends Town {
  svm_id?: number;
  svm_nm?: string;
}

/** Assets of one kind, by length in km or by number: all, on municipal roads, on those of others. */
export interface InfraListRow extends PlaceRow {
  tot_lngth?: number | null;
  m_lngth?: number | null;
  o_lngth?: number | null;
  tot_ct?: number | null;
  m_ct?: number | null;
  o_ct?: number | null;
}

/** Potholes: all, then repaired and pending on municipal roads and on those of others. */
export interface PotholeDataCard {
  tot_pthls?: Sum;
  m_cmplt?: Sum;
  m_pndng?: Sum;
  o_cmplt?: Sum;
  o_pndng?: Sum;
}

export interface PotholeDataRow extends PlaceRow {
  /** roads, and the potholes on them */
  rd_ct?: Sum;
  pthle_ct?: Sum;
  completed?: Sum;
  pending?: Sum;
}

export interface RoadTypeLength {
  rd_typ_nm: string;
  /** km */
  total?: Sum;
}

/** Roads of one type in a place. */
export interface RoadTypeRow {
  rd_typ_nm?: string | null;
  rd_ct?: Sum;
  /** km */
  rd_lnth?: Sum;
  pthle_ct?: Sum;
}

export interface RoadDataGroup extends PlaceRow {
  details?: RoadTypeRow[];
}
