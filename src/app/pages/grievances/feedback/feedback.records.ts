import { Mark } from '@app/providers/api-service/session.records';

/** One answer, as its list has it. */
export interface FeedbackAnswer {
  /** question */
  qstn_nm?: string;
  /** 1: a good answer */
  ans_ys_in?: Mark;
  /** kind: "single_select", with the option that was chosen; "text", with what was typed */
  hndlr_tx?: string;
  optn_nm?: string;
  fdbck_vl?: string;
}

/** What was said about how a ticket was handled. */
export interface FeedbackListRow {
  tckt_id: number;
  tckt_sts_nm?: string;
  tckt_ctgry_nm?: string;
  tckt_sb_ctgry_nm?: string;
  lng_dscn_tx?: string;
  /** who said it, and when */
  ctzn_nm?: string;
  date?: string;
  atchmnts?: FeedbackAnswer[] | null;
}

/** One part of a question. What else the server sends with it goes back unchanged. */
export interface AnswerPart {
  /** kind of answer */
  qstn_type_nm?: string;
  radiooptions?: { optn_id: number | string; optn_nm: string }[] | null;
  /** the answer: the option that was chosen, or what was entered */
  optn_id?: string;
  valve?: number | string | null;
}

export interface Question {
  qstn_nm: string;
  details?: AnswerPart[] | null;
}
