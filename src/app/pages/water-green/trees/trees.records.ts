import type { Owner } from '@app/providers/api-service/svm-in-use';

/** A road, and how far its trees are. */
export interface GcRoad {
  rd_id: number;
  /** name */
  rd_nm: string;
  /** length in km */
  rd_lngth_ct: number;
  trgtd_trees: number;
  /** points with a tree, and those that still need one */
  trs_plnted: number;
  trs_nt_plnted: number;
  /** points that aren't surveyed yet */
  trs_to_be_plnted: number;
  not_fsble: number;
  /** 1 with a median */
  mdn_in?: number;
  /** how many trees the road shall have, with a median and without */
  trgt_mdn?: number;
  trgt_nt_mdn?: number;
}

/** A road as it is walked. */
export interface WalkedRoad extends GcRoad {
  /** whose it is, if not of the secretariat in use */
  owner?: Owner;
}

/** What a road's points and comments are asked by. */
export interface RoadKey {
  rd_id: number;
  svm_id?: number;
}

/** A surveyed point. */
export interface GcTreePoint {
  cvrge_id: number;
  rd_nm: string;
  /** 1 a tree, 2 none, 3 not feasible */
  tree_in: number;
  /** the same in words */
  tree_tx?: string;
  lat: number | string;
  lng: number | string;
  /** when it was recorded, and last changed */
  i_ts_grid?: string;
  u_ts_grid?: string | null;
  img_url_tx?: string | null;
  /** 1 where its road has a median by now */
  mdn_in?: number;
}

/** A point that is looked at. */
export interface OpenedPoint extends GcTreePoint {
  road?: RoadKey;
}

/** One side of the road at a point. */
export interface SideEntry {
  /** direction: 1 left, 2 right, 3 center */
  drctn_in: number;
  value: number;
  img_url_tx: string | null;
  side: 'left' | 'right' | 'center';
}

/** A point as it is saved. */
export interface TreePointPost {
  rd_id: number;
  lat: number;
  lng: number;
  svm_id?: number;
  ulb_id?: number;
  pstn_id?: number;
  /** 1 the road's start, 2 its end */
  isStartEnd: number | null;
  submissionDataArray: readonly SideEntry[];
  median: number;
  /** missing until there was one, or a point before it */
  remarks?: string;
  /** 1 when the road is complete */
  acknwlgsts_in: number | null;
}

export interface RoadComment {
  /** when it was written */
  i_ts: string;
  cmnt_tx: string;
}
