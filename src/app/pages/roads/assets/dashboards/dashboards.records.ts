import type { Area } from '@app/town/area-figures/area.records';

type Sum = number | string | null;

/** Sets of figures, in this order: potholes, roads, three unused ones, assets. */
export type ProgrammeCounts = readonly (readonly Readonly<Record<string, Sum>>[])[];

export interface AmenityCounts {
  parks?: { ttl_prk_cnt?: Sum };
  waterBodies?: { ttl_wtr_bdy_cnt?: Sum };
  publicWells?: { ttl_pblc_wl_cnt?: Sum };
}

/** Assets on all (`tot`), municipal (`m`) and other roads (`o`): their length in km, or their number. */
export interface InfraListRow extends Area {
  tot_lngth?: number | null;
  m_lngth?: number | null;
  o_lngth?: number | null;
  tot_ct?: number | null;
  m_ct?: number | null;
  o_ct?: number | null;
}

/** Potholes on municipal (`m`) and other roads (`o`). */
export interface PotholeDataCard {
  tot_pthls?: Sum;
  m_cmplt?: Sum;
  m_pndng?: Sum;
  o_cmplt?: Sum;
  o_pndng?: Sum;
}

export interface PotholeDataRow extends Area {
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

/** The roads of one type in a town or secretariat. */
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

/** The kind of asset to show: the server's word for it (`rte`), and its name (`txt`). */
export interface SelectedAssetKind {
  rte: string;
  txt: string;
}

/** The roads to show: "Total", "Municipal" or "Other Department". */
export interface SelectedRoads {
  road: string;
}
