/** How many dogs stand at each stage, and who catches them. */
export interface DogStageCounts {
  ttl_rec?: number;
  ttl_stg1_ct?: number;
  ttl_stg2_ct?: number;
  ttl_stg3_ct?: number;
  /** names of the stages */
  stg1_nm?: string;
  stg2_nm?: string;
  stg3_nm?: string;
  /** vendor: name and phone */
  vndr_nm?: string;
  mble_ph?: string;
}

/** How far the sterilisation is. The names mislead: the first is the total. */
export interface DogSterilizationCounts {
  strlzd_vcnated?: number;
  /** sterilised and vaccinated */
  no_strlzd_vcnated?: number;
  /** still to be */
  strilized?: number;
  per?: number | string;
}

/** The dogs of a town, or of a secretariat. */
export interface DogAreaRow {
  ulb_nm?: string;
  svm_nm?: string;
  strlzd_vcnated?: number;
  to_be_sterilized?: number;
  trgt_cnt?: number;
}

/** A dog in the list. */
export interface DogListRow {
  dg_id: number;
  /** name of its stage, code, tag number */
  stg_nm: string;
  dg_cd: string;
  dg_no?: string;
  /** 1 caught, 2 sterilised, 3 released */
  crnt_stg_id: number;
  gndr_nm: string;
  formatted_dg_sts_dt: string;
  svm_nm: string;
  imge_url_tx?: string | null;
  /** remark */
  rmrk_tx?: string;
}

/** One stage of a dog. The first row has the dog's own data too. */
export interface DogStageRow {
  dg_stg_id: number;
  /** "completed" or "pending" */
  dg_sts: string;
  imge_url_tx?: string | null;
  rmrk_tx?: string | null;
  /** what was done: "1" sterilised, "2" vaccinated, "1,2" both */
  trtmnt_sts?: string | null;
  /** the photo in the kennel, and whether it is there: "completed" or "pending" */
  knl_img_url_tx?: string | null;
  knl_sts?: string | null;
  kennel_completed?: boolean;
  sterilized?: boolean;
  vaccinated?: boolean;
  stg_nm?: string;
  stg_dt?: string;
  /** the secretariat where it was caught, treated, released */
  cptrd_svm?: string;
  strlzd_vcntd_svm_nm?: string;
  rlsd_svm_nm?: string;
  dg_no?: number | string;
  dg_cd?: string;
  gndr_nm?: string;
  /** days in the kennel */
  kennel?: number;
  dg_stg_rel_id?: number;
  cptrd_lat?: number;
  cptrd_lng?: number;
  strlzd_vcntd_lat?: number;
  strlzd_vcntd_lng?: number;
  rlsd_lat?: number;
  rlsd_lng?: number;
}

/** What the stages of a dog are opened with. */
export interface DogOf {
  dogId: number;
}
