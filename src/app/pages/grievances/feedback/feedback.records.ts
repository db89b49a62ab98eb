import { Mark } from '@app/providers/api-service/session.records';

/** The answer to one question about a ticket. */
export interface FeedbackAnswer {
  qstn_nm?: string;
  /** 1: a positive answer */
  ans_ys_in?: Mark;
  /** kind of answer: "single_select" (the chosen option is in `optn_nm`) or "text" (in `fdbck_vl`) */
  hndlr_tx?: string;
  optn_nm?: string;
  fdbck_vl?: string;
}

/** A citizen's feedback on how their ticket was handled. */
export interface FeedbackListRow {
  tckt_id: number;
  tckt_sts_nm?: string;
  tckt_ctgry_nm?: string;
  tckt_sb_ctgry_nm?: string;
  lng_dscn_tx?: string;
  /** who gave the feedback, and when */
  ctzn_nm?: string;
  date?: string;
  atchmnts?: FeedbackAnswer[] | null;
}

/** A part of a question, with its own answer. It is sent back with all its fields, also those not listed here. */
export interface AnswerPart {
  /** kind of answer, such as "Single Select" */
  qstn_type_nm?: string;
  radiooptions?: { optn_id: number | string; optn_nm: string }[] | null;
  /** the user's answer: id of the chosen option, or the text or number that they entered */
  optn_id?: string;
  valve?: number | string | null;
}

export interface Question {
  qstn_nm: string;
  details?: AnswerPart[] | null;
}
