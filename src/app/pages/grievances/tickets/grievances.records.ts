import { Mark } from '@app/providers/api-service/session.records';
import { byEitherName } from '@app/providers/stored';
import type { Area } from '@app/town/area-figures/area.records';
import { TicketState } from '@app/town/tickets/tickets.records';

/** A ticket in full. */
export interface TicketDetails extends TicketState {
  /** when and by whom it was closed */
  clse_dt?: string;
  support_fst_nm?: string;
  /** who it is assigned to, and since when */
  support_user_id?: number;
  support_user_nm?: string;
  dt?: string;
  /** secretariat */
  svm_nm?: string;
  /** citizen: id, name, phone number */
  ctzn_id?: number;
  ctzn_nm?: string;
  ctzn_ph?: string;
  /** address */
  addrs_tx?: string;
  /** source, under two names */
  tkt_srce_id?: number;
  tckt_srce_id?: number;
  /** 1: raised by the construction form */
  hndlr_in?: Mark;
  /** the position it belongs to */
  pstn_id?: number;
  /** the position it is escalated to, and its name */
  crnt_escln_pstn_id?: number;
  current_esclation_role?: string;
  /** days promised, days left, and when they ran out */
  sla_dy_ct?: number;
  sla_brcd_dys?: number;
  sla_brcd_dt?: string;
  /** health workers: names and mobile numbers, each a list with commas */
  ANM_name?: string;
  ANM_mobile?: string;
  /** the health workers' and the department's own status */
  anm_sts?: number;
  qelm_sts?: number;
}

/** Tickets as they are read: some fields come under either of two names. */
export const storedTickets = (all: TicketDetails[] | null) =>
  (all ?? []).map((it) =>
    byEitherName(it, { addrs_tx: 'addr_tx', tkt_srce_id: 'tckt_srce_id', tckt_srce_id: 'tkt_srce_id' }),
  );

/** The construction that a deviation ticket is about. */
export interface ConstructionDetails {
  /** type and stage */
  cnstrctn_typ?: string;
  cnstrctn_stg?: string;
  /** owner: name, phone number, age, father or husband */
  ownr_nm?: string;
  ownr_ph?: string;
  ownr_age?: number | string;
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

/** What a citizen said about how a ticket was handled. */
export interface TicketFeedback {
  /** when, ready to be shown */
  fdbck_ts?: string;
  qstn?:
    | {
        qstn_nm?: string;
        /** what was typed, and the option that was chosen */
        fdbck_vl?: number | string;
        optn_nm?: string;
      }[]
    | null;
}

/** Why a ticket can be closed. */
export interface ClosureReason {
  rsn_id: number;
  rsn_nm: string;
}

/** Someone who has raised a ticket before. */
export interface Citizen {
  ctzn_id: number | string;
  ctzn_nm: string;
  addr_tx: string;
}

/** How many grievances a town or one of its secretariats has. */
export interface AreaTickets extends Area {
  tckt_ct?: number;
  /** open, closed, and past the time promised for them */
  opn_tkt_ct?: number;
  cls_tkt_ct?: number;
  sla_tkt_ct?: number;
}
