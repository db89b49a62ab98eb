export interface Town {
  ulb_id?: number | string;
  ulb_nm?: string;
}

/** A secretariat, a town or, without ids, the whole state. */
export interface Area extends Town {
  svm_id?: number;
  svm_nm?: string;
}
