import {
  Component,
  DestroyRef,
  OnChanges,
  SimpleChanges,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages, placeNow } from '@app/providers/messages';
import { pageAt } from '@app/providers/at-server';
import { Loadable } from '@app/providers/loadable';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Payment, Payments, isPaid, writtenAmount } from './payments';
import { LOST, PaymentApp, PaymentCheck } from './service-requests.records';

/** Shows the payment for a service request. The user can pay, or check the status. */
@Component({
  selector: 'app-service-payment',
  imports: [BLOCKS],
  templateUrl: './service-payment.page.html',
  styles: `
    p {
      margin: 12px 16px;
      font-size: 1rem;
      line-height: 1.4;
    }
    .apps {
      display: grid;
      gap: 8px;
      padding-top: 12px;
    }
    img {
      width: 32px;
      height: 32px;
      margin-inline-end: 12px;
    }
  `,
})
export default class ServicePaymentPage implements OnChanges {
  private readonly api = inject(Api);
  private readonly screen = inject(DestroyRef);
  private readonly messages = inject(Messages);
  private readonly payments = inject(Payments);

  /** Query parameter: the number of the ticket. */
  readonly tckt_id = input<string>();

  protected readonly payment = new Loadable<Payment | null>(null);
  protected readonly paid = computed(() => isPaid(this.payment.value()));
  protected readonly checking = signal(false);
  /** True if the last check returned no status for the payment. */
  protected readonly unknown = signal(false);
  protected readonly rows = computed((): LabelRow[] => {
    const it = this.payment.value();
    if (!it) return [];
    return [
      ['Transaction No', it.mrcht_trnsn_ref_nu],
      ['Dravo No', it.dravo_trnsn_ref_nu],
      ['Receipt No', it.invce_no || 'NA'],
      ['Amount', writtenAmount(it) || 'NA'],
      ['Date&Time', it.trnsn_intlz_ts],
      ['Status', this.unknown() ? 'unknown' : it.trns_sts],
    ];
  });
  protected readonly receipt = computed(() => pageAt(this.payment.value()?.rcpt_url));
  protected readonly apps = new Loadable<PaymentApp[]>([]);
  protected readonly choosing = signal(false);

  /** The router reuses this component for the next ticket. So remove the previous ticket's payment. */
  ngOnChanges({ tckt_id }: SimpleChanges) {
    if (tckt_id.firstChange) return;
    this.payment.clear();
    this.unknown.set(false);
    this.choosing.set(false);
  }

  protected async load() {
    this.api.load(this.apps, 'public/web/upi/app/list', { quiet: true, failed: LOST, ms: 2000 });
    this.payment.setData((await this.payments.of(this.tckt_id() ?? '')) ?? null);
    if (this.payment.value()?.begun && !this.paid()) await this.verifyPaymentStatus();
  }

  /** Offers the payment apps. Before that, checks whether the payment is already made. */
  protected async pay() {
    if (this.checking()) return;
    if ((await this.check({ quiet: true })) === undefined || this.paid()) return;
    if (this.payment.value()!.begun) {
      const text =
        'A payment was begun and is not confirmed yet. If money has left the account, wait and verify.';
      if (!(await this.messages.confirm('Pay again?', text, 'Pay again'))) return;
      // The payment may have been confirmed while the alert was open.
      if ((await this.check({ quiet: true })) === undefined || this.paid()) return;
    }
    this.choosing.set(true);
  }

  /** Called when the user chooses a payment app. */
  protected async openUPIApp({ upi_app_nm }: PaymentApp) {
    this.choosing.set(false);
    const payment = { ...this.payment.value()!, begun: true };
    this.payment.value.set(payment);
    await this.payments.keep(payment, { begun: true });
    const how = `Open ${upi_app_nm || 'the app'} on your phone and pay${payment.amount ? ` Rs.${payment.amount}` : ''} there. Then come back and tap "VERIFY PAYMENT".`;
    this.messages.tell('How to pay', how);
  }

  protected async verifyPaymentStatus() {
    if (this.checking()) return;
    const at = placeNow();
    const isKnown = await this.check();
    if (isKnown && !this.paid()) this.messages.toast('The payment is not confirmed yet.', 3000, { at });
  }

  /** Returns whether the payment's status could be loaded; undefined if the user has left the screen. */
  private async check({ quiet = false } = {}): Promise<boolean | undefined> {
    const checkedPayment = this.payment.value()!;
    const { mrcht_trnsn_ref_nu, dravo_trnsn_ref_nu, tcketId } = checkedPayment;
    this.checking.set(true);
    const at = placeNow();
    const post = { bnk_upi_trns_ref_nu: mrcht_trnsn_ref_nu, dravo_trnsn_ref_nu, tcketId };
    const reply = await this.api.reply<PaymentCheck>('public/web/verify/payment', { post, overlay: quiet });
    this.checking.set(false);
    const result = reply?.status === 200 ? reply.data?.data?.finalResults : undefined;
    const isLeft = this.screen.destroyed || this.payment.value()?.tcketId !== tcketId;
    if (isLeft && !isPaid(result)) return undefined;
    const { trns_sts, invce_id, rcpt_url } = result ?? {};
    const updated = await this.payments.keep(checkedPayment, {
      ...(trns_sts && { trns_sts }),
      ...(invce_id && { invce_no: invce_id }),
      ...(rcpt_url && { rcpt_url }),
    });
    if (isLeft) return undefined;
    this.payment.value.set(updated);
    this.unknown.set(!result && !this.paid());
    if (this.paid() && (result || !isPaid(checkedPayment)))
      this.messages.toast('The payment is confirmed.', 3000, { outcome: 'success', at });
    else if (!result && !quiet) {
      const why =
        reply?.message || (this.paid() ? 'This could not be checked now.' : 'The payment status is unknown.');
      this.messages.toast(why, 4000, { outcome: 'failure', at });
    }
    return !!result;
  }
}
