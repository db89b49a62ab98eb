import { route } from '@app/providers/api-service/route';

/** A cluster of doors: a part of a secretariat. */
export interface ClusterItem {
  tu_id: number;
  /** name */
  tu_nm: string;
}

/** The door of a household. To change it, send the whole row back, with fields that aren't declared here. */
export interface GateItem {
  gte_id: number;
  /** code of the household */
  gte_cd: string;
  /** door number */
  gte_dr_nu: string;
  /** who lives there: name and phone */
  cntct_nm: string;
  cntct_mble_nu: string;
  /** number of the tag on the door; "Not Mapped" if it has none */
  zelt_tge_nu?: string | null;
  /** id of its apartment building, if the server sends one */
  aprtmnt_id?: number | null;
  svm_nm: string;
  /** name of the cluster */
  tu_nm: string;
}

/** The leading slash of some of these routes is intended: the server knows them that way. */
export const clustersOf = (svm_id = 0) => route`/sachivalayams/block/${svm_id}`;
export const apartmentsOf = (svm_id = 0) => route`/zelt/apartments/${svm_id}`;
export const doorsOfCluster = (tu_id: number) => route`zelt/gates/${tu_id}/1`;
export const doorsOfApartment = (aprtmnt_id: number) => route`zelt/gates/${aprtmnt_id}`;
