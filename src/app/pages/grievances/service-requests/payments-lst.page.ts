import { Component, inject } from '@angular/core';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Payment, Payments, isPaid, formatAmount } from './payments';

/** Lists the user's payments that are stored on this phone. */
@Component({
  selector: 'app-payments-lst',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Payments" back="/app/tabs/services" (entered)="load()">
      <app-load-state [loadable]="loadablePayments" empty="No payment was begun on this phone.">
        <button
          *appVirtualFor="let payment of loadablePayments.value(); track 'tcketId'; height: 110"
          type="button"
          class="app-row"
          (click)="open(payment.tcketId)"
        >
          <span class="head">
            <strong>#{{ payment.tcketId }}</strong>
            <span>{{ isPaid(payment) ? 'Paid' : 'Not confirmed' }} {{ formatAmount(payment) }}</span>
          </span>
          <span>{{ payment.service }}</span>
          <small>{{ payment.place }}</small>
        </button>
      </app-load-state>
    </app-page>
  `,
})
export default class PaymentsLstPage {
  private readonly payments = inject(Payments);
  private readonly screens = inject(Screens);

  protected readonly loadablePayments = new Loadable<Payment[]>([]);
  protected readonly isPaid = isPaid;
  protected readonly formatAmount = formatAmount;

  protected async load() {
    this.loadablePayments.setData(await this.payments.readAll());
  }

  protected open(tckt_id: number) {
    return this.screens.open('/app/tabs/services/payment', undefined, { queryParams: { tckt_id } });
  }
}
