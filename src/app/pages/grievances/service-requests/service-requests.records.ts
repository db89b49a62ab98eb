import { TicketRow } from '@app/town/tickets/tickets.records';

/** What is said when a service's server doesn't reply. */
export const LOST = 'Session got expired/ Internet connection lost, please check.';

/** A request for a service as its list has it. */
export interface ServiceTicket extends TicketRow {
  tckt_ctgry_id?: number;
  /** ward and secretariat */
  wrd_nm?: string;
  svm_nm?: string;
  /** who it is assigned to */
  support_user_nm?: string;
  /** the customer */
  ctzn_nm?: string;
  /** the key of its star */
  name?: string;
  /** its payment, where the server's list has it */
  dravoPaymntDtls?: GatewayPayment | null;
}

/** A service that can be ordered. */
export interface ServiceCategory {
  tckt_ctgry_id: number;
  tckt_ctgry_nm: string;
  tckt_type_id: number;
}

/** What a service costs. */
export interface ServiceCharge {
  /** by weight: each label with its amount in rupees */
  amntLst?: { lbl: string; value: number | string }[] | null;
  /** one trip, in rupees */
  trpsAmnt?: number | string;
  /** product group */
  prdctGrpDtls?: { prdct_grp_id: number; prdct_grp_nm: string };
  /** type of collection */
  clctn_type_id?: number;
}

/** What is posted to order a service. */
export interface ServiceOrder {
  lng_dscn_tx: string;
  Address: string;
  wrd_id?: number;
  svm_id: number;
  /** priority, source and first status: always the same */
  prty_id: 1;
  tkt_srce_id: 2;
  tckt_stts_id: 7;
  tckt_type_id: number;
  tckt_ctgry_id: number;
  ctzn_nm: string;
  ctzn_ph: string;
  /** name of the service */
  eRqustCnt: string;
  trpsAmnt: number;
  prdctGrpDtls: Partial<ServiceCharge['prdctGrpDtls']>;
  clctn_type_id?: number;
  vrynce_type: 30;
  /** in rupees */
  amnt: number;
  trpsCnt: number;
}

/** What the payment gateway knows of a payment. */
export interface GatewayPayment {
  /** references: the merchant's and the gateway's */
  mrcht_trnsn_ref_nu: string;
  dravo_trnsn_ref_nu: string;
  /** receipt number */
  invce_no?: string;
  /** in rupees */
  amount?: number | null;
  /** when it was begun, ready to be shown */
  trnsn_intlz_ts?: string;
  /** status: "success" once paid */
  trns_sts?: string;
}

/** Nothing that is read, who receives it, the ticket's number, its payment. */
export type OrderReply = [
  unknown,
  { fst_nm?: string }[] | null,
  number,
  { data?: { dravo_status?: string; data?: GatewayPayment } } | null,
];

export interface PaymentCheck {
  data?: { finalResults?: { trns_sts?: string; invce_id?: string; rcpt_url?: string } };
}

/** An app that payments are made with. */
export interface PaymentApp {
  upi_app_nm: string;
  /** address of its icon */
  upi_app_icn?: string;
  /** opens it with this payment */
  upi_app_url?: string;
}
