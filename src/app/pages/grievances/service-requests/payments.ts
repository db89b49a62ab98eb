import { Injectable, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { GatewayPayment } from './service-requests.records';

/** The payment for a ticket, and what came of it. */
export interface Payment extends GatewayPayment {
  tcketId: number;
  /** address of the receipt */
  rcpt_url?: string;
  /** Whether a payment app was opened for it: money may be on its way. */
  begun?: boolean;
}

export const isPaid = (payment: Payment | null | undefined) => payment?.trns_sts === 'success';

/** An address that may be opened: of a page, or of a payment app. */
export const linkOf = (url: string | undefined) => (/^(https?:|upi:|\/)/i.test(url ?? '') ? url : undefined);

/** The payments that were asked for on this phone: whoever comes back later can still pay, or see that it is done. */
@Injectable({ providedIn: 'root' })
export class Payments {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  of(tcketId: number | string) {
    return this.store.get<Payment>(this.key(tcketId));
  }

  keep(payment: Payment) {
    return this.store.set(this.key(payment.tcketId), payment);
  }

  private key(tcketId: number | string) {
    return `payment/${this.session.user()?.usr_id}/${tcketId}`;
  }
}
