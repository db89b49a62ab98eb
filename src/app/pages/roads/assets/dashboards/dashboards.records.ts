import type { Area } from '@app/town/area-figures/area.records';

/** A figure as the server sends it: a number, a text, or null if it is missing. */
type Sum = number | string | null;

/** The figures of the screen "Roads and Assets", in this order: potholes, roads, three unused sets, assets. */
export type ProgrammeCounts = readonly (readonly Readonly<Record<string, Sum>>[])[];

export interface AmenityCounts {
  parks?: { ttl_prk_cnt?: Sum };
  waterBodies?: { ttl_wtr_bdy_cnt?: Sum };
  publicWells?: { ttl_pblc_wl_cnt?: Sum };
}

/** The length in km, or the number, of one kind of asset on all (`tot`), municipal (`m`) and other roads (`o`). */
export interface InfraListRow extends Area {
  tot_lngth?: number | null;
  m_lngth?: number | null;
  o_lngth?: number | null;
  tot_ct?: number | null;
  m_ct?: number | null;
  o_ct?: number | null;
}

/** Numbers of potholes: all, then the repaired and the pending ones on municipal (`m`) and other roads (`o`). */
export interface PotholeDataCard {
  tot_pthls?: Sum;
  m_cmplt?: Sum;
  m_pndng?: Sum;
  o_cmplt?: Sum;
  o_pndng?: Sum;
}

export interface PotholeDataRow extends Area {
  /** number of roads, and of the potholes on them */
  rd_ct?: Sum;
  pthle_ct?: Sum;
  completed?: Sum;
  pending?: Sum;
}

export interface RoadTypeLength {
  rd_typ_nm: string;
  /** length in km */
  total?: Sum;
}

/** The roads of one type in a town or a secretariat. */
export interface RoadTypeRow {
  rd_typ_nm?: string | null;
  rd_ct?: Sum;
  /** length in km */
  rd_lnth?: Sum;
  pthle_ct?: Sum;
}

export interface RoadDataGroup extends Area {
  details?: RoadTypeRow[] | null;
}

/** The kind of asset whose figures a screen shows: `rte` is the server's word for it, `txt` the name to display. */
export interface AssetsCounted {
  rte: string;
  txt: string;
}

/** The group of roads whose lengths a screen shows: "Total", "Municipal" or "Other Department". */
export interface RoadsMeasured {
  road: string;
}
