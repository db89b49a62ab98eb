import { Injectable, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { UNPAID_PREFIX } from '@app/providers/forms/drafts';
import { GatewayPayment } from './service-requests.records';

/** The payment for a service request, as this phone stores it. */
export interface Payment extends GatewayPayment {
  tcketId: number;
  service?: string;
  place?: string;
  /** address of the receipt */
  rcpt_url?: string;
  /** whether the user has chosen a payment app: money may be on its way */
  begun?: boolean;
}

export const isPaid = (payment: Pick<Payment, 'trns_sts'> | null | undefined) =>
  payment?.trns_sts === 'success';

export const formatAmount = ({ amount }: Pick<Payment, 'amount'>) => (amount ? `Rs.${amount}/-` : '');

export const describePlace = ({ wrd_nm, svm_nm }: { wrd_nm?: string; svm_nm?: string }) =>
  [wrd_nm, svm_nm].filter(Boolean).join(' / ');

/** Stores the user's payments on this phone, so that they can pay later or check the status. */
@Injectable({ providedIn: 'root' })
export class Payments {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  read(tcketId: number | string) {
    return this.store.get<Payment>(this.key(tcketId));
  }

  async readAll(): Promise<Payment[]> {
    const keys = (await this.store.keys()).filter((key) => key.startsWith(this.key('')));
    const payments = await Promise.all(keys.map((key) => this.store.get<Payment>(key)));
    return payments.filter((it) => !!it).sort((a, b) => b.tcketId - a.tcketId);
  }

  /** Stores what is new about a payment. A confirmed payment stays confirmed. */
  async save(payment: Payment, changes: Partial<Payment> = {}): Promise<Payment> {
    const key = this.key(payment.tcketId);
    const stored = await this.store.get<Payment>(key);
    const merged = { ...payment, ...stored, ...changes };
    const confirmed = [payment, stored].find(isPaid);
    if (confirmed) merged.trns_sts = confirmed.trns_sts;
    await this.store.set(key, merged);
    await (isPaid(merged)
      ? this.store.remove(UNPAID_PREFIX + key)
      : this.store.set(UNPAID_PREFIX + key, true));
    return merged;
  }

  private key(tcketId: number | string) {
    return `payment/${this.session.user()?.usr_id}/${tcketId}`;
  }
}
