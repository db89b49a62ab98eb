/** Number of dogs in each stage, and the vendor who catches them. */
export interface DogStageCounts {
  ttl_rec?: number;
  ttl_stg1_ct?: number;
  ttl_stg2_ct?: number;
  ttl_stg3_ct?: number;
  stg1_nm?: string;
  stg2_nm?: string;
  stg3_nm?: string;
  vndr_nm?: string;
  mble_ph?: string;
}

/** Counts of dogs, with misleading names: `strlzd_vcnated` is the number of all dogs. */
export interface DogSterilizationCounts {
  strlzd_vcnated?: number;
  /** sterilised and vaccinated dogs */
  no_strlzd_vcnated?: number;
  /** dogs still to be sterilised and vaccinated */
  strilized?: number;
  per?: number | string;
}

/** Numbers of dogs in a town or a secretariat. */
export interface DogAreaRow {
  ulb_nm?: string;
  svm_nm?: string;
  /** sterilised dogs */
  strlzd_vcnated?: number;
  to_be_sterilized?: number;
  /** all dogs */
  trgt_cnt?: number;
}

export interface DogListRow {
  dg_id: number;
  stg_nm: string;
  dg_cd: string;
  /** tag number */
  dg_no?: string;
  /** current stage: 1 caught, 2 sterilised, 3 released */
  crnt_stg_id: number;
  gndr_nm: string;
  formatted_dg_sts_dt: string;
  svm_nm: string;
  imge_url_tx?: string | null;
  rmrk_tx?: string;
}

/** One stage of a dog, such as its release. The first row also describes the dog. */
export interface DogStageRow {
  dg_stg_id: number;
  /** status: "completed" or "pending" */
  dg_sts: string;
  imge_url_tx?: string | null;
  rmrk_tx?: string | null;
  /** what was done: "1" sterilised, "2" vaccinated, "1,2" both */
  trtmnt_sts?: string | null;
  /** photo of the dog in the kennel */
  knl_img_url_tx?: string | null;
  /** "completed" if the kennel photo was sent, otherwise "pending" */
  knl_sts?: string | null;
  kennel_completed?: boolean;
  sterilized?: boolean;
  vaccinated?: boolean;
  stg_nm?: string;
  stg_dt?: string;
  /** secretariats where the dog was caught, treated and released */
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

/** Passed to the screen with a dog's stages. */
export interface OpenedDog {
  dogId: number;
}
