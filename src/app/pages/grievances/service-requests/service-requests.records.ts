import { TicketRow } from '@app/town/tickets/tickets.records';

export const CONNECTION_LOST_MESSAGE = 'Session got expired/ Internet connection lost, please check.';

/** A service request as lists show it. */
export interface ServiceTicket extends TicketRow {
  tckt_ctgry_id?: number;
  wrd_nm?: string;
  svm_nm?: string;
  /** name of the assigned user */
  support_user_nm?: string;
  ctzn_nm?: string;
  /** name under which the phone stores the ticket as a favourite */
  name?: string;
}

/** A service that can be ordered. */
export interface ServiceCategory {
  tckt_ctgry_id: number;
  tckt_ctgry_nm: string;
  tckt_type_id: number;
}

export interface ServiceCharge {
  /** prices in rupees for weights such as "Up to 100 kg" */
  amntLst?: { lbl: string; value: number | string }[] | null;
  /** price of one trip, in rupees */
  trpsAmnt?: number | string;
  prdctGrpDtls?: { prdct_grp_id: number; prdct_grp_nm: string };
  clctn_type_id?: number;
}

/** The body of the request that orders a service. */
export interface ServiceOrder {
  lng_dscn_tx: string;
  Address: string;
  wrd_id?: number;
  svm_id: number;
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
  /** total price, in rupees */
  amnt: number;
  trpsCnt: number;
}

/** A payment, as the payment gateway describes it. */
export interface GatewayPayment {
  mrcht_trnsn_ref_nu: string;
  /** the payment gateway's reference number */
  dravo_trnsn_ref_nu: string;
  /** receipt number */
  invce_no?: string;
  /** in rupees */
  amount?: number | null;
  /** when the payment was begun */
  trnsn_intlz_ts?: string;
  /** status: "success" once paid */
  trns_sts?: string;
}

/** The reply to an order: an unused value, the assigned users, the ticket's number, its payment. */
export type OrderReply = [
  unknown,
  { fst_nm?: string }[] | null,
  number,
  { data?: { dravo_status?: string; data?: GatewayPayment } } | null,
];

export interface PaymentCheck {
  data?: { finalResults?: { trns_sts?: string; invce_id?: string; rcpt_url?: string } };
}

export interface PaymentApp {
  upi_app_nm: string;
  upi_app_icn?: string;
}
