import { Mark } from '@app/providers/api-service/session.records';

/** A ticket as lists show it. */
export interface TicketRow {
  tckt_id: number;
  /** status: "In-Progress", "Assigned", "Escalated", "Closed", "Re-opened" */
  tckt_sts_nm?: string;
  /** category and sub-category */
  tckt_ctgry_nm?: string;
  tckt_sb_ctgry_nm?: string;
  /** source */
  tckt_srce_nm?: string;
  /** priority */
  prty_nm?: string;
  /** what was complained about */
  lng_dscn_tx?: string;
  /** when it was raised, ready to be shown */
  tckt_dt?: string;
  /** address of its attachment */
  atcht_url_tx?: string;
  lat?: number | string | null;
  lng?: number | string | null;
  /** news that the user hasn't seen */
  unviewed_ct?: number;
  /** 1: longer open than promised */
  sla_brcd_in?: Mark;
  /** 1: escalated, to these users of the levels 1 to 3 */
  escld_in?: Mark;
  lvl1_usr?: string;
  lvl2_usr?: string;
  lvl3_usr?: string;
  /** isn't shown */
  hide?: boolean;
}

/** How a ticket is. */
export interface TicketState extends TicketRow {
  /** 3: closed */
  tckt_stts_id?: number;
  /** 1: closed */
  clse_in?: Mark;
  /** the user it is escalated to */
  prsnt_escln_user?: string;
}

/** What tickets are about, as it is handed to the screens that list or raise them. */
export interface TicketTopic {
  tckt_ctgry_id?: number;
  /** sub-category: id and name */
  tckt_sb_ctgry_id?: number;
  tckt_sb_ctgry_nm?: string;
  /** name of a kind of work, which has no sub-category */
  optn_nm?: string;
  /** 1: raised through the form for building works */
  hndlr_in?: Mark;
}

/** Whose grievances are listed, if not those of the secretariat in use. */
export interface GrievancesOf {
  ulb?: number | string;
  svm?: number;
  svm_nm?: string;
}

/** For whom a ticket is raised: 1 citizens, 0 the staff itself. */
export interface TicketAudience {
  public_in: 0 | 1;
}

/** The tickets of one category. */
export interface TicketGroup {
  tckt_ctgry_nm?: string | null;
  details?: TicketRow[] | null;
  /** isn't shown */
  hide?: boolean;
}

/** How many tickets there are, by what became of them. */
export interface TicketCounts {
  inprogress?: number;
  closed?: number;
  Esclated?: number;
  reopned?: number;
  total?: number;
}

/** Who a ticket can be escalated to: the user of each level; an id that is empty or 0 is nobody. */
export interface EscalationUsers {
  lvl1_usr_id?: number | string | null;
  lvl1_usr?: string;
  lvl2_usr_id?: number | string | null;
  lvl2_usr?: string;
  lvl3_usr_id?: number | string | null;
  lvl3_usr?: string;
}

/** A photo that was uploaded before the record that carries it. */
interface UploadedAttachment {
  url: string;
  fl_type: string;
  fl_name: string;
}

/** What a new ticket is posted with; each screen fills what it knows. */
export interface NewTicket {
  attachments?: readonly UploadedAttachment[];
  tckt_ctgry_id?: number;
  tckt_sb_ctgry_id?: number;
  /** source */
  tkt_srce_id: number | string;
  /** 1: raised for a citizen */
  ctzn_in?: Mark;
  ctzn_id?: number | string;
  ctzn_nm?: string;
  ctzn_ph?: string;
  addr_tx?: string;
  lng_dscn_tx?: string;
  /** who receives it: team, user, position */
  sprt_tm_id?: number;
  sprt_usr_id?: number;
  sprt_usr_nm?: string;
  pstn_id?: number;
  svm_id?: number;
  /** ward: id and number */
  wrd_id?: number;
  wrd_nu?: number | string;
  lat?: number;
  lng?: number;
  /** escalates it at once, to this level and user */
  escln_lvl?: number;
  escln_usr_id?: number | string;
}

/** What a list of tickets is narrowed to; an empty text or null restricts nothing. */
export interface GrievanceFilter {
  tckt_sb_ctgry_id: readonly (number | string)[] | '';
  /** whole categories */
  tckt_ctgry_id?: readonly (number | string)[];
  /** first and last day, as "2025-01-31" */
  date1: string | null;
  date2: string | null;
  tckt_srce_id: number | string;
}

/** One action on a ticket. That of a service request may tell itself what was done. */
export interface TicketHistoryGroup extends Pick<
  TicketHistoryItem,
  'ky_nm' | 'prvsname' | 'crntname' | 'cmnt_tx'
> {
  /** what it brought */
  atchmnts?: TicketHistoryItem[] | null;
  /** where it was taken */
  lat?: number | string | null;
  lng?: number | string | null;
  /** user who acted */
  fst_nm?: string;
  /** position that acted */
  pstn_nm?: string;
  /** assigned user and their mobile number */
  assgn_user?: string;
  mble_ph?: string;
  /** when, ready to be shown */
  chng_dt?: string;
}

export interface TicketHistoryItem {
  /** what it records */
  ky_nm?: string;
  /** value before and after a change */
  prvsname?: string;
  crntname?: string;
  /** how content the citizen is: 1 happy, 3 neutral, others not */
  sntmnt_id?: number;
  cmnt_tx?: string;
  /** attached file and its type */
  atcht_url_tx?: string;
  fl_type?: string;
}

/** A category of tickets. */
export interface TicketCategory {
  tckt_ctgry_id: number;
  tckt_ctgry_nm: string;
  tckt_sb_ctgry?: TicketSubCategory[] | null;
}

export interface TicketSubCategory {
  tckt_sb_ctgry_id: number;
  tckt_sb_ctgry_nm: string;
  tckt_ctgry_id?: number;
  /** 1: raised through the construction form */
  hndlr_in?: Mark;
}

/** What categories are searched by. */
export const CATEGORY_TEXTS = {
  name: 'tckt_ctgry_nm',
  row: ({ tckt_sb_ctgry_nm }: TicketSubCategory) => [tckt_sb_ctgry_nm],
} as const;

/** Where tickets come from: the app, a portal, a call. */
export interface TicketSource {
  tckt_srce_id: number;
  tckt_srce_nm: string;
}

/** The ticket that is asked about: the questions are those of its category. */
export interface FeedbackTopic {
  session: TicketRow;
  category: Pick<TicketCategory, 'tckt_ctgry_id' | 'tckt_ctgry_nm'>;
}
