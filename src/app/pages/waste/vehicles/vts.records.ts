import { Mark } from '@app/providers/api-service/session.records';

/** A vehicle of a secretariat. */
export interface VehicleRecord {
  /** name and type */
  asrt_nm?: string;
  asrt_ctgry_nm?: string;
  /** secretariat: name and code */
  svm_nm?: string;
  svm_qdrns_cd?: string;
  /** whether it works, and what it is doing */
  sts?: string;
  opr_sts?: string;
  /** km driven, and on which day */
  dist_trvld?: number | string;
  trvl_dt?: string;
  /** driver: name and phone number */
  crw_nm?: string;
  crw_ph?: string;
  /** trips assigned */
  trps_ct?: number;
  lat?: number | string;
  lng?: number | string;
}

/** One of them in a list. */
export interface Vehicle extends VehicleRecord {
  /** its name, with a number where another one before it has the same */
  key: string;
}

/** A trip of one of the vehicles: from, to, when it was planned and when it was made. */
export interface TripRecord {
  trp_sqnc_nu?: number;
  trp_status?: string;
  strt_fnce_nm?: string;
  end_fnce_nm?: string;
  sch_start?: string;
  sch_end?: string;
  actl_strt_ts?: string | null;
  actl_end_ts?: string | null;
  /** km */
  actl_trvl_dstne_ct?: number | string | null;
  /** 1: has started */
  trp_strt_in?: Mark;
  /** how far off the route it was */
  rt_dvtn?: number | string;
}

export interface VehiclesAndTrips {
  vehDtls?: VehicleRecord[] | null;
  trpDtls?: TripRecord[] | null;
}
