import type { RecordOwner } from '@app/providers/api-service/current-secretariat';

export interface GcRoad {
  rd_id: number;
  rd_nm: string;
  /** length in km */
  rd_lngth_ct: number;
  trgtd_trees: number;
  /** number of points with a tree */
  trs_plnted: number;
  /** number of points that need a tree */
  trs_nt_plnted: number;
  /** number of points that aren't recorded yet */
  trs_to_be_plnted: number;
  not_fsble: number;
  /** 1: the road has a median */
  mdn_in?: number;
  /** target number of trees if the road has a median */
  trgt_mdn?: number;
  /** target number of trees if the road has no median */
  trgt_nt_mdn?: number;
}

export interface RoadWithOwner extends GcRoad {
  /** town, secretariat and position. Default: `CurrentSecretariat.recordOwner()` */
  owner?: RecordOwner;
}

/** Identifies a road in requests. */
export interface RoadKey {
  rd_id: number;
  svm_id?: number;
}

/** A recorded point along a road, with or without a tree. */
export interface GcTreePoint {
  cvrge_id: number;
  rd_nm: string;
  /** 1: a tree, 2: no tree, 3: not feasible */
  tree_in: number;
  tree_tx?: string;
  lat: number | string;
  lng: number | string;
  /** when the point was recorded */
  i_ts_grid?: string;
  /** when the point was last changed */
  u_ts_grid?: string | null;
  img_url_tx?: string | null;
  mdn_in?: number;
}

export interface OpenedPoint extends GcTreePoint {
  road?: RoadKey;
}

/** What the user records for one side of a road, or for its median. */
export interface SideEntry {
  /** 1: left, 2: right, 3: center */
  drctn_in: number;
  value: number;
  img_url_tx: string | null;
  side: 'left' | 'right' | 'center';
}

export interface TreePointPost {
  rd_id: number;
  lat: number;
  lng: number;
  svm_id?: number;
  ulb_id?: number;
  pstn_id?: number;
  /** 1: start of the road, 2: end of the road */
  isStartEnd: number | null;
  submissionDataArray: readonly SideEntry[];
  median: number;
  remarks?: string;
  /** 1: the road is complete */
  acknwlgsts_in: number | null;
}

export interface RoadComment {
  /** when the comment was written */
  i_ts: string;
  cmnt_tx: string;
}
