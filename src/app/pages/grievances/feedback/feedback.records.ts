import { Flag } from '@app/providers/api-service/session.records';

/** The answer to one question about a ticket. */
export interface FeedbackAnswer {
  qstn_nm?: string;
  /** 1: a positive answer */
  ans_ys_in?: Flag;
  /** "single_select": the answer is in `optn_nm`; "text": it is in `fdbck_vl` */
  hndlr_tx?: string;
  optn_nm?: string;
  fdbck_vl?: string;
}

/** A citizen's feedback on their ticket. */
export interface FeedbackListRow {
  tckt_id: number;
  tckt_sts_nm?: string;
  tckt_ctgry_nm?: string;
  tckt_sb_ctgry_nm?: string;
  lng_dscn_tx?: string;
  ctzn_nm?: string;
  date?: string;
  atchmnts?: FeedbackAnswer[] | null;
}

/** A part of a question, with its own answer. The app sends back all fields, even those not declared here. */
export interface AnswerPart {
  /** kind of answer, such as "Single Select" */
  qstn_type_nm?: string;
  radiooptions?: { optn_id: number | string; optn_nm: string }[] | null;
  optn_id?: string;
  /** what the user has entered */
  valve?: number | string | null;
}

export interface Question {
  qstn_nm: string;
  details?: AnswerPart[] | null;
}
