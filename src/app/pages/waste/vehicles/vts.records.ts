import { Flag } from '@app/providers/api-service/session.records';

export interface VehicleRecord {
  /** name of the vehicle */
  asrt_nm?: string;
  /** type of vehicle */
  asrt_ctgry_nm?: string;
  svm_nm?: string;
  /** code of the secretariat */
  svm_qdrns_cd?: string;
  /** whether the vehicle works */
  sts?: string;
  /** what the vehicle is doing */
  opr_sts?: string;
  /** distance that the vehicle has driven, in km */
  dist_trvld?: number | string;
  trvl_dt?: string;
  /** name of the driver */
  crw_nm?: string;
  /** phone number of the driver */
  crw_ph?: string;
  /** number of assigned trips */
  trps_ct?: number;
  lat?: number | string;
  lng?: number | string;
}

/** A vehicle with a unique `key`: several may have the same name. */
export interface Vehicle extends VehicleRecord {
  key: string;
}

export interface TripRecord {
  trp_sqnc_nu?: number;
  trp_status?: string;
  /** names of the start and the destination */
  strt_fnce_nm?: string;
  end_fnce_nm?: string;
  sch_start?: string;
  sch_end?: string;
  actl_strt_ts?: string | null;
  actl_end_ts?: string | null;
  /** distance in km */
  actl_trvl_dstne_ct?: number | string | null;
  /** whether the trip has started */
  trp_strt_in?: Flag;
  /** deviation from the planned route */
  rt_dvtn?: number | string;
}

export interface VehiclesAndTrips {
  vehDtls?: VehicleRecord[] | null;
  trpDtls?: TripRecord[] | null;
}
