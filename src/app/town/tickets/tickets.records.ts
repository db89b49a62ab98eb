import { Flag } from '@app/providers/api-service/session.records';

/** A ticket as lists show it. */
export interface TicketRow {
  tckt_id: number;
  /** status, such as "Assigned" or "Closed" */
  tckt_sts_nm?: string;
  tckt_ctgry_nm?: string;
  tckt_sb_ctgry_nm?: string;
  tckt_srce_nm?: string;
  /** priority */
  prty_nm?: string;
  /** description of the problem */
  lng_dscn_tx?: string;
  tckt_dt?: string;
  atcht_url_tx?: string;
  lat?: number | string | null;
  lng?: number | string | null;
  /** number of updates that the user hasn't seen */
  unviewed_ct?: number;
  /** 1: open for longer than promised */
  sla_brcd_in?: Flag;
  /** 1: escalated, to the users below */
  escld_in?: Flag;
  lvl1_usr?: string;
  lvl2_usr?: string;
  lvl3_usr?: string;
  hide?: boolean;
}

/** A ticket as its details screen loads it. */
export interface TicketState extends TicketRow {
  tckt_stts_id?: number;
  clse_in?: Flag;
  /** user to whom the ticket is escalated now */
  prsnt_escln_user?: string;
}

/** What tickets are about, such as broken street lights. */
export interface TicketTopic {
  tckt_ctgry_id?: number;
  tckt_sb_ctgry_id?: number;
  tckt_sb_ctgry_nm?: string;
  /** name of the dashboard card that opened the screen */
  optn_nm?: string;
  /** 1: for building works, which have their own form */
  hndlr_in?: Flag;
}

/** The town or secretariat whose grievances are listed. Default: the secretariat in use. */
export interface GrievanceListParams {
  ulb?: number | string;
  svm?: number;
  svm_nm?: string;
}

/** Which tickets the user selects a category for: citizens' (1) or internal ones (0). */
export interface TicketCategoryParams {
  public_in: 0 | 1;
}

export interface TicketGroup {
  tckt_ctgry_nm?: string | null;
  details?: TicketRow[] | null;
  hide?: boolean;
}

export interface TicketCounts {
  inprogress?: number;
  closed?: number;
  Esclated?: number;
  reopned?: number;
  total?: number;
}

/** The users for each escalation level. If a level has no user, the id is empty or 0. */
export interface EscalationUsers {
  lvl1_usr_id?: number | string | null;
  lvl1_usr?: string;
  lvl2_usr_id?: number | string | null;
  lvl2_usr?: string;
  lvl3_usr_id?: number | string | null;
  lvl3_usr?: string;
}

interface UploadedAttachment {
  url: string;
  fl_type: string;
  fl_name: string;
}

/** The request that creates a ticket. Each screen fills in what it knows. */
export interface NewTicket {
  attachments?: readonly UploadedAttachment[];
  tckt_ctgry_id?: number;
  tckt_sb_ctgry_id?: number;
  tkt_srce_id: number | string;
  /** 1: created for a citizen */
  ctzn_in?: Flag;
  ctzn_id?: number | string;
  ctzn_nm?: string;
  ctzn_ph?: string;
  addr_tx?: string;
  lng_dscn_tx?: string;
  /** the team that receives the ticket */
  sprt_tm_id?: number;
  /** the user who receives the ticket */
  sprt_usr_id?: number;
  sprt_usr_nm?: string;
  pstn_id?: number;
  svm_id?: number;
  wrd_id?: number;
  wrd_nu?: number | string;
  lat?: number;
  lng?: number;
  /** escalation level, if the new ticket is escalated at once */
  escln_lvl?: number;
  /** user to whom the new ticket is escalated */
  escln_usr_id?: number | string;
}

/** The filter of a list of tickets. Empty fields filter nothing. */
export interface GrievanceFilter {
  tckt_sb_ctgry_id: readonly (number | string)[] | '';
  tckt_ctgry_id?: readonly (number | string)[];
  /** first day of the period, such as "2025-01-31" */
  date1: string | null;
  /** last day of the period */
  date2: string | null;
  tckt_srce_id: number | string;
}

/** One action on a ticket, such as escalating it with a comment. */
export interface TicketHistoryGroup extends Pick<
  TicketHistoryItem,
  'ky_nm' | 'prvsname' | 'crntname' | 'cmnt_tx'
> {
  /** changes, comments and files */
  atchmnts?: TicketHistoryItem[] | null;
  lat?: number | string | null;
  lng?: number | string | null;
  /** name and position of the user who did this */
  fst_nm?: string;
  pstn_nm?: string;
  assgn_user?: string;
  /** the assigned user's mobile number */
  mble_ph?: string;
  /** date, formatted for display */
  chng_dt?: string;
}

/** A change, comment or file in a ticket's history. */
export interface TicketHistoryItem {
  /** what was changed, such as "Status" */
  ky_nm?: string;
  /** the old value */
  prvsname?: string;
  /** the new value */
  crntname?: string;
  /** the citizen's mood. 0: unknown, 1: happy, 3: neutral, others: unhappy */
  sntmnt_id?: number;
  cmnt_tx?: string;
  atcht_url_tx?: string;
  fl_type?: string;
}

export interface TicketCategory {
  tckt_ctgry_id: number;
  tckt_ctgry_nm: string;
  tckt_sb_ctgry?: TicketSubCategory[] | null;
}

export interface TicketSubCategory {
  tckt_sb_ctgry_id: number;
  tckt_sb_ctgry_nm: string;
  tckt_ctgry_id?: number;
  /** 1: for building works, which have their own form */
  hndlr_in?: Flag;
}

/** A search for categories looks through these texts. */
export const CATEGORY_SEARCH_OPTIONS = {
  nameKey: 'tckt_ctgry_nm',
  textsOf: ({ tckt_sb_ctgry_nm }: TicketSubCategory) => [tckt_sb_ctgry_nm],
} as const;

/** How a ticket reached the town, such as through a portal. */
export interface TicketSource {
  tckt_srce_id: number;
  tckt_srce_nm: string;
}

/** Passed to the screen for feedback on a ticket. */
export interface FeedbackParams {
  session: TicketRow;
  category: Pick<TicketCategory, 'tckt_ctgry_id' | 'tckt_ctgry_nm'>;
}
