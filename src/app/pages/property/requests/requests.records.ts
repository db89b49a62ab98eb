import type { Mark } from '@app/providers/api-service/session.records';

/** A request to assess a property, or to assess it anew. */
export interface PropertyRequest {
  asmnt_chnge_ky: number;
  /** the property's number, where it has one */
  asmnt_id?: number | string;
  /** status, in the server's words */
  undr_asmnt_sts_nm?: string;
  /** owner: name and phone */
  ownr_nm?: string;
  ownr_ph?: number | string;
  svm_id?: number;
  svm_nm?: string;
  /** address and locality */
  adrs_tx?: string;
  lcltry_nm?: string;
  /** when it was raised, ready to be shown */
  rqst_crte_dt?: string;
  /** why the property is assessed too low */
  undr_asmnt_rsn_nm?: string;
  /** whether it is an apartment, and how many floors the building has */
  aprt_in?: Mark;
  bldnm_flr_ct?: number;
  /** whether the owner has asked for it */
  ctzn_intd_in?: Mark;
  opn_nte_tx?: string;
}

/** What the tax office knows of an assessment number. */
export interface ErpAssessmentDetails {
  ownr_nm?: string;
  ownr_ph?: number | string;
  lcltry_nm?: string;
  adrs_tx?: string;
}
