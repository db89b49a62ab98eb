import type { Mark } from '@app/providers/api-service/session.records';

/** A request to assess a property for the first time, or again. */
export interface PropertyRequest {
  asmnt_chnge_ky: number;
  /** the property's assessment number, if it has one */
  asmnt_id?: number | string;
  /** name of the status, such as "Open" or "Closed" */
  undr_asmnt_sts_nm?: string;
  /** name and phone of the owner */
  ownr_nm?: string;
  ownr_ph?: number | string;
  svm_id?: number;
  svm_nm?: string;
  adrs_tx?: string;
  lcltry_nm?: string;
  /** date of the request, already formatted */
  rqst_crte_dt?: string;
  /** why the property is assessed too low */
  undr_asmnt_rsn_nm?: string;
  /** whether the property is an apartment, and how many floors the building has */
  aprt_in?: Mark;
  bldnm_flr_ct?: number;
  /** whether the owner initiated the request */
  ctzn_intd_in?: Mark;
  /** remarks */
  opn_nte_tx?: string;
}

/** The owner and address that the tax office has for an assessment number. */
export interface ErpAssessmentDetails {
  ownr_nm?: string;
  ownr_ph?: number | string;
  lcltry_nm?: string;
  adrs_tx?: string;
}
