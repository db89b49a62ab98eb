import type { Flag } from '@app/providers/api-service/session.records';

/** A request to assess a property for the first time, or again. */
export interface PropertyRequest {
  asmnt_chnge_ky: number;
  /** assessment number, if the property has one */
  asmnt_id?: number | string;
  /** status, such as "Open" or "Closed" */
  undr_asmnt_sts_nm?: string;
  ownr_nm?: string;
  ownr_ph?: number | string;
  svm_id?: number;
  svm_nm?: string;
  adrs_tx?: string;
  lcltry_nm?: string;
  /** date of the request, formatted for display */
  rqst_crte_dt?: string;
  /** why the property is assessed too low */
  undr_asmnt_rsn_nm?: string;
  /** whether the property is an apartment */
  aprt_in?: Flag;
  bldnm_flr_ct?: number;
  /** whether the owner initiated the request */
  ctzn_intd_in?: Flag;
  /** remarks */
  opn_nte_tx?: string;
}

/** Owner and address that the tax office has for an assessment number. */
export interface ErpAssessmentDetails {
  ownr_nm?: string;
  ownr_ph?: number | string;
  lcltry_nm?: string;
  adrs_tx?: string;
}
