import { Flag } from '@app/providers/api-service/session.records';
import { fillFromOtherKeys } from '@app/providers/legacy-values';
import type { Area } from '@app/town/area-figures/area.records';
import { TicketState } from '@app/town/tickets/tickets.records';

export interface TicketDetails extends TicketState {
  clse_dt?: string;
  /** who closed the ticket */
  support_fst_nm?: string;
  support_user_id?: number;
  support_user_nm?: string;
  /** when the ticket was assigned to the user */
  dt?: string;
  svm_nm?: string;
  ctzn_id?: number;
  ctzn_nm?: string;
  ctzn_ph?: string;
  addrs_tx?: string;
  /** source, such as this app; the server uses either key */
  tkt_srce_id?: number;
  tckt_srce_id?: number;
  /** 1: created with the form for building works */
  hndlr_in?: Flag;
  /** position that the ticket is assigned to */
  pstn_id?: number;
  crnt_escln_pstn_id?: number;
  current_esclation_role?: string;
  /** number of days in which the ticket must be closed */
  sla_dy_ct?: number;
  /** number of days left to close the ticket */
  sla_brcd_dys?: number;
  /** deadline that the ticket has missed */
  sla_brcd_dt?: string;
  /** names of the health workers, separated by commas */
  ANM_name?: string;
  ANM_mobile?: string;
  /** 1: the health workers are still working on the ticket */
  anm_sts?: number;
  /** 1: the department is still working on the ticket */
  qelm_sts?: number;
}

/** Some replies name the address and the source differently. This gives them their usual keys. */
export const normalizeTickets = (all: TicketDetails[] | null) =>
  (all ?? []).map((it) =>
    fillFromOtherKeys(it, { addrs_tx: 'addr_tx', tkt_srce_id: 'tckt_srce_id', tckt_srce_id: 'tkt_srce_id' }),
  );

/** The construction site of a ticket about building works. */
export interface ConstructionDetails {
  cnstrctn_typ?: string;
  cnstrctn_stg?: string;
  ownr_nm?: string;
  ownr_ph?: string;
  ownr_age?: number | string;
  /** the owner's father or husband */
  hsbnd_nm?: string;
  /** colony */
  clny_nm?: string;
  /** area of the site */
  ste_ar?: string;
  /** survey number */
  srvy_nm?: string;
  ulb?: string;
  district?: string;
}

/** A citizen's feedback on their ticket. */
export interface TicketFeedback {
  fdbck_ts?: string;
  qstn?:
    | {
        qstn_nm?: string;
        /** the answer: text or chosen option */
        fdbck_vl?: number | string;
        optn_nm?: string;
      }[]
    | null;
}

export interface ClosureReason {
  rsn_id: number;
  rsn_nm: string;
}

/** A citizen whom the server knows from earlier tickets. */
export interface Citizen {
  ctzn_id: number | string;
  ctzn_nm: string;
  addr_tx: string;
}

/** Number of grievances in a town or secretariat. */
export interface AreaTicketCounts extends Area {
  tckt_ct?: number;
  opn_tkt_ct?: number;
  cls_tkt_ct?: number;
  /** number of overdue grievances */
  sla_tkt_ct?: number;
}
