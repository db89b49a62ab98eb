import type { Values } from '@app/providers/forms/changes';
import { isSet, sameId } from '@app/providers/same';
import { reopenings } from '@app/town/tickets/history';
import type { TicketHistoryGroup } from '@app/town/tickets/tickets.records';
import { TicketDetails } from '../grievances.records';

/** A ticket as its form takes it: closing it sends all of this back. */
export interface TicketEditRecord extends TicketDetails {
  /** stored remarks and closure reason */
  cmnt_tx?: string;
  rsn_id?: number;
  /** users it is escalated to */
  lvl1_usr_id?: number;
  lvl2_usr_id?: number;
  lvl3_usr_id?: number;
  /** support: team and user */
  support_team_id?: number;
  sprt_tm_id?: number;
  sprt_usr_id?: number;
  cc_cmr_id?: number;
  update_user_id?: number;
  tckt_srce_nu?: number;
  tckt_type_id?: number;
  tckt_ctgry_id?: number;
  tckt_sb_ctgry_id?: number;
  /** ward, secretariat, town, address */
  wrd_id?: number;
  svm_id?: number;
  svm_qdrn_cd?: string;
  ulb_nm?: string;
  addrs_tx?: string;
}

/** A file that travels inside its request. */
interface FileAttachment {
  fl_type: string;
  /** data URL */
  base64: string;
  fl_name: string;
}

interface Entered {
  attachments: FileAttachment[];
  cmnt_tx?: string;
  selectedReason?: number | string;
  /** the user's position */
  pstn_id?: number;
}

const CLOSED = 3;

/** The ticket as it is, closed, with what the user entered. */
export function ticketCloseData(ticket: TicketEditRecord, entered: Entered) {
  return {
    attachments: entered.attachments,
    lvl1_usr_id: ticket.lvl1_usr_id,
    lvl2_usr_id: ticket.lvl2_usr_id,
    lvl3_usr_id: ticket.lvl3_usr_id,
    support_team_id: ticket.support_team_id,
    wrd_id: ticket.wrd_id,
    update_user_id: ticket.update_user_id,
    tckt_stts_id: CLOSED,
    support_user_id: ticket.sprt_usr_id,
    svm_id: ticket.svm_id,
    tckt_id: ticket.tckt_id,
    sprt_usr_id: ticket.sprt_usr_id,
    sprt_tm_id: ticket.sprt_tm_id,
    cc_cmr_id: ticket.cc_cmr_id,
    cmnt_tx: entered.cmnt_tx,
    selectedReason: entered.selectedReason,
    lat: ticket.lat,
    lng: ticket.lng,
    tckt_srce_nu: ticket.tckt_srce_nu,
    tckt_type_id: ticket.tckt_type_id,
    tckt_ctgry_id: ticket.tckt_ctgry_id || ticket.tckt_sb_ctgry_id,
    tckt_sb_ctgry_id: ticket.tckt_sb_ctgry_id,
    pstn_id: entered.pstn_id,
    tkt_srce_id: ticket.tkt_srce_id,
    svm_qdrn_cd: ticket.svm_qdrn_cd,
    ulb_nm: ticket.ulb_nm,
    addrs_tx: ticket.addrs_tx,
  };
}

/** A ticket with its history. */
export interface TicketNow {
  ticket: TicketEditRecord;
  /** undefined if the user hasn't seen it */
  history?: readonly TicketHistoryGroup[];
}

export const isClosed = ({ clse_in, tckt_stts_id }: TicketEditRecord) =>
  isSet(clse_in) || sameId(tckt_stts_id, CLOSED);

/** What closing a ticket changes, and what has become of it that whoever closes it should know. */
export const stateOf = ({ ticket, history = [] }: TicketNow) => ({
  closed: isClosed(ticket),
  remarks: ticket.cmnt_tx ?? '',
  reason: ticket.rsn_id ?? '',
  escalated: ticket.prsnt_escln_user ?? '',
  reopened: reopenings(history) || '',
});

/** All of that at once: who closes a ticket answers for how it is. */
export const WHOLE = [['closed', 'remarks', 'reason', 'photos', 'escalated', 'reopened']];

export const saidOf = (keys: readonly string[], { escalated }: Values) =>
  [
    keys.includes('escalated') && escalated && `It was escalated to ${escalated as string}.`,
    keys.includes('reopened') && 'It was closed and re-opened.',
  ]
    .filter(Boolean)
    .join(' ');
