export interface Town {
  ulb_id?: number | string;
  ulb_nm?: string;
}

/** A secretariat or a town. Without ids: the whole state. */
export interface Area extends Town {
  svm_id?: number;
  svm_nm?: string;
}
