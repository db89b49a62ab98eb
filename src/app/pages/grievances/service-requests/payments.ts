import { Injectable, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { UNPAID } from '@app/providers/forms/kept-entries';
import { GatewayPayment, ServiceTicket } from './service-requests.records';

/** The payment for a ticket, and what came of it. */
export interface Payment extends GatewayPayment {
  tcketId: number;
  /** what was ordered, and where: the ward and its secretariat */
  service?: string;
  place?: string;
  /** address of the receipt */
  rcpt_url?: string;
  /** Whether a payment app was opened for it: money may be on its way. */
  begun?: boolean;
}

export const isPaid = (payment: Pick<Payment, 'trns_sts'> | null | undefined) =>
  payment?.trns_sts === 'success';

/** What it costs; nothing where that isn't known. */
export const writtenAmount = ({ amount }: Pick<Payment, 'amount'>) => (amount ? `Rs.${amount}/-` : '');

export const placeOf = ({ wrd_nm, svm_nm }: { wrd_nm?: string; svm_nm?: string }) =>
  [wrd_nm, svm_nm].filter(Boolean).join(' / ');

/** Whether money may be on its way. What else the server says is a payment that wasn't begun, or is over. */
export const isUnderWay = ({ begun, trns_sts = '' }: Payment) =>
  !!begun || /pending|process|progress|await|submit/i.test(trns_sts);

/** These run something, or read what is on the phone. */
const CLOSED = ['javascript', 'vbscript', 'data', 'blob', 'file', 'content', 'about', 'intent'];

/** The link that opens a payment app, which may have a scheme of its own. */
export function appLinkOf(url = '') {
  try {
    return CLOSED.includes(new URL(url).protocol.slice(0, -1)) ? undefined : url;
  } catch {
    return undefined; // no link at all
  }
}

/** The payments that were asked for on this phone: whoever comes back later can still pay, or see that it is done. */
@Injectable({ providedIn: 'root' })
export class Payments {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  of(tcketId: number | string) {
    return this.store.get<Payment>(this.key(tcketId));
  }

  /** The payment of a ticket. The reply that named it may have been lost: then the list still brings it. */
  async ofTicket(ticket: ServiceTicket): Promise<Payment | undefined> {
    const { tckt_id: tcketId, tckt_ctgry_nm: service, dravoPaymntDtls: listed } = ticket;
    const kept = await this.of(tcketId);
    if (!listed || isPaid(kept)) return kept;
    const payment = { service, place: placeOf(ticket), ...listed, tcketId };
    return kept ? this.keep(payment, listed) : payment;
  }

  /** The latest first. */
  async all(): Promise<Payment[]> {
    const own = (await this.store.keys()).filter((key) => key.startsWith(this.key('')));
    const payments = await Promise.all(own.map((key) => this.store.get<Payment>(key)));
    return payments.filter((it) => !!it).sort((a, b) => b.tcketId - a.tcketId);
  }

  /**
   * Keeps what is new of a payment, over what other screens and tabs have learned of it, and gives all of that. What is
   * confirmed stays so, whoever writes last.
   */
  async keep(payment: Payment, news: Partial<Payment> = {}): Promise<Payment> {
    const key = this.key(payment.tcketId);
    const kept = await this.store.get<Payment>(key);
    const now = { ...payment, ...kept, ...news };
    const confirmed = [payment, kept].find(isPaid);
    if (confirmed) now.trns_sts = confirmed.trns_sts;
    now.amount ||= kept?.amount || payment.amount;
    await this.store.set(key, now);
    await (isPaid(now) ? this.store.remove(UNPAID + key) : this.store.set(UNPAID + key, true));
    return now;
  }

  private key(tcketId: number | string) {
    return `payment/${this.session.user()?.usr_id}/${tcketId}`;
  }
}
