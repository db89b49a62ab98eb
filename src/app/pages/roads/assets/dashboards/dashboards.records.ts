import type { Area } from '@app/town/area-figures/area.records';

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

/** Assets of one kind, by length in km or by number: all, on municipal roads, on those of others. */
export interface InfraListRow extends Area {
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

export interface PotholeDataRow extends Area {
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

export interface RoadDataGroup extends Area {
  details?: RoadTypeRow[] | null;
}

/** Which kind of assets is counted: the server's word for it, and ours. */
export interface AssetsCounted {
  rte: string;
  txt: string;
}

/** Which roads are measured: all, the town's own, or those of others. */
export interface RoadsMeasured {
  road: string;
}
