import { route } from '@app/providers/api-service/route';

/** A cluster of doors: a part of a secretariat. */
export interface ClusterItem {
  tu_id: number;
  tu_nm: string;
}

/** A household's door. To change it, send back the whole row, including fields that aren't listed here. */
export interface GateItem {
  gte_id: number;
  /** code of the household */
  gte_cd: string;
  /** door number */
  gte_dr_nu: string;
  /** who lives there: name and phone */
  cntct_nm: string;
  cntct_mble_nu: string;
  /** number of the tag on the door, or "Not Mapped" */
  zelt_tge_nu?: string | null;
  aprtmnt_id?: number | null;
  svm_nm: string;
  /** name of the door's cluster, a part of the secretariat */
  tu_nm: string;
}

/** Don't add or remove slashes at the start: the server expects exactly these routes. */
export const clustersRoute = (svm_id = 0) => route`/sachivalayams/block/${svm_id}`;
export const apartmentsRoute = (svm_id = 0) => route`/zelt/apartments/${svm_id}`;
export const clusterDoorsRoute = (tu_id: number) => route`zelt/gates/${tu_id}/1`;
export const apartmentDoorsRoute = (aprtmnt_id: number) => route`zelt/gates/${aprtmnt_id}`;
