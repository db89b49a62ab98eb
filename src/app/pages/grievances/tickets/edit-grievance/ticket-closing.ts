import { sameId } from '@app/providers/compare';
import {
  CLOSED_STATUS_ID,
  TicketWithHistory,
  isClosed,
  sharedValuesOf,
} from '@app/town/tickets/shared-ticket';
import { TicketDetails } from '../grievances.records';

/** The ticket as the server stores it. To close it, the app sends all of this back. */
export interface TicketEditRecord extends TicketDetails {
  /** remarks */
  cmnt_tx?: string;
  /** id of the reason for closing the ticket */
  rsn_id?: number;
  /** ids of the users that the ticket is escalated to, by level */
  lvl1_usr_id?: number;
  lvl2_usr_id?: number;
  lvl3_usr_id?: number;
  /** id of the assigned team, under two keys */
  support_team_id?: number;
  sprt_tm_id?: number;
  /** id of the assigned user */
  sprt_usr_id?: number;
  cc_cmr_id?: number;
  update_user_id?: number;
  tckt_srce_nu?: number;
  tckt_type_id?: number;
  tckt_ctgry_id?: number;
  tckt_sb_ctgry_id?: number;
  wrd_id?: number;
  svm_id?: number;
  svm_qdrn_cd?: string;
  ulb_nm?: string;
}

interface FileAttachment {
  fl_type: string;
  /** the file as a data URL */
  base64: string;
  fl_name: string;
}

interface ClosingInput {
  attachments: FileAttachment[];
  cmnt_tx?: string;
  selectedReason?: number | string;
  /** the user's position */
  pstn_id?: number;
}

export function ticketCloseData(ticket: TicketEditRecord, entered: ClosingInput) {
  return {
    attachments: entered.attachments,
    lvl1_usr_id: ticket.lvl1_usr_id,
    lvl2_usr_id: ticket.lvl2_usr_id,
    lvl3_usr_id: ticket.lvl3_usr_id,
    support_team_id: ticket.support_team_id,
    wrd_id: ticket.wrd_id,
    update_user_id: ticket.update_user_id,
    tckt_stts_id: CLOSED_STATUS_ID,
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

/** What the app checks before it closes a ticket. */
export interface ClosingState extends TicketWithHistory {
  storedTicket: TicketEditRecord;
}

export const isAlreadyClosed = ({ ticket }: TicketWithHistory) =>
  isClosed(ticket) || sameId(ticket.tckt_stts_id, CLOSED_STATUS_ID);

/** If a colleague has changed one of these values, the app asks the user before it closes the ticket. */
export const closingValuesOf = ({ storedTicket, ...ticketWithHistory }: ClosingState) => ({
  ...sharedValuesOf(ticketWithHistory),
  remarks: storedTicket.cmnt_tx ?? '',
  reason: storedTicket.rsn_id ?? '',
});
