export interface DistrictSupportContact {
  dstrt_nm: string;
  sprt_mble_ph?: string | null;
  /** mobile number of the second shift */
  sprt_mble_ph_shft_2?: string | null;
}
