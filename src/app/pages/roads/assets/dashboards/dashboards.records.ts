import type { Area } from '@app/town/area-figures/area.records';

type ServerNumber = number | string | null;

/** Sets of figures, in this order: potholes, roads, three unused ones, assets. */
export type ProgrammeCounts = readonly (readonly Readonly<Record<string, ServerNumber>>[])[];

export interface AmenityCounts {
  parks?: { ttl_prk_cnt?: ServerNumber };
  waterBodies?: { ttl_wtr_bdy_cnt?: ServerNumber };
  publicWells?: { ttl_pblc_wl_cnt?: ServerNumber };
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
  tot_pthls?: ServerNumber;
  m_cmplt?: ServerNumber;
  m_pndng?: ServerNumber;
  o_cmplt?: ServerNumber;
  o_pndng?: ServerNumber;
}

export interface PotholeDataRow extends Area {
  rd_ct?: ServerNumber;
  pthle_ct?: ServerNumber;
  completed?: ServerNumber;
  pending?: ServerNumber;
}

export interface RoadTypeLength {
  rd_typ_nm: string;
  /** length in km */
  total?: ServerNumber;
}

/** The roads of one type in a town or secretariat. */
export interface RoadTypeRow {
  rd_typ_nm?: string | null;
  rd_ct?: ServerNumber;
  /** length in km */
  rd_lnth?: ServerNumber;
  pthle_ct?: ServerNumber;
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
