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
import { Messages, currentUrl } from '@app/providers/messages';
import { safePageUrl } from '@app/providers/file-urls';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Payment, Payments, isPaid, formatAmount } from './payments';
import { CONNECTION_LOST_MESSAGE, PaymentApp, PaymentCheck } from './service-requests.records';

/** Shows the payment for a service request. The user can pay, or check the status. */
@Component({
  selector: 'app-service-payment',
  imports: [UI_COMPONENTS],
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
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(Messages);
  private readonly payments = inject(Payments);

  /** Query parameter: the number of the ticket. */
  readonly tckt_id = input<string>();

  protected readonly payment = new Loadable<Payment | null>(null);
  protected readonly isPaid = computed(() => isPaid(this.payment.value()));
  protected readonly isChecking = signal(false);
  /** True if the last check returned no status for the payment. */
  protected readonly isStatusUnknown = signal(false);
  protected readonly rows = computed((): LabelRow[] => {
    const payment = this.payment.value();
    if (!payment) return [];
    return [
      ['Transaction No', payment.mrcht_trnsn_ref_nu],
      ['Dravo No', payment.dravo_trnsn_ref_nu],
      ['Receipt No', payment.invce_no || 'NA'],
      ['Amount', formatAmount(payment) || 'NA'],
      ['Date&Time', payment.trnsn_intlz_ts],
      ['Status', this.isStatusUnknown() ? 'unknown' : payment.trns_sts],
    ];
  });
  protected readonly receiptUrl = computed(() => safePageUrl(this.payment.value()?.rcpt_url));
  protected readonly apps = new Loadable<PaymentApp[]>([]);
  protected readonly isAppListOpen = signal(false);

  /** The router reuses this component for the next ticket. So remove the previous ticket's payment. */
  ngOnChanges({ tckt_id }: SimpleChanges) {
    if (tckt_id.firstChange) return;
    this.payment.clear();
    this.isStatusUnknown.set(false);
    this.isAppListOpen.set(false);
  }

  protected async load() {
    this.api.load(this.apps, 'public/web/upi/app/list', {
      quiet: true,
      failed: CONNECTION_LOST_MESSAGE,
      messageMs: 2000,
    });
    this.payment.setData((await this.payments.read(this.tckt_id() ?? '')) ?? null);
    if (this.payment.value()?.begun && !this.isPaid()) await this.verifyPaymentStatus();
  }

  /** Offers the payment apps. Before that, checks whether the payment is already made. */
  protected async pay() {
    if (this.isChecking()) return;
    if ((await this.checkStatus({ quiet: true })) === undefined || this.isPaid()) return;
    if (this.payment.value()!.begun) {
      const text =
        'A payment was begun and is not confirmed yet. If money has left the account, wait and verify.';
      if (!(await this.messages.confirm('Pay again?', text, 'Pay again'))) return;
      // The payment may have been confirmed while the alert was open.
      if ((await this.checkStatus({ quiet: true })) === undefined || this.isPaid()) return;
    }
    this.isAppListOpen.set(true);
  }

  /** Called when the user chooses a payment app. */
  protected async openUPIApp({ upi_app_nm }: PaymentApp) {
    this.isAppListOpen.set(false);
    const payment = { ...this.payment.value()!, begun: true };
    this.payment.value.set(payment);
    await this.payments.save(payment, { begun: true });
    const instructions = `Open ${upi_app_nm || 'the app'} on your phone and pay${payment.amount ? ` Rs.${payment.amount}` : ''} there. Then come back and tap "VERIFY PAYMENT".`;
    this.messages.showAlert('How to pay', instructions);
  }

  protected async verifyPaymentStatus() {
    if (this.isChecking()) return;
    const url = currentUrl();
    const isKnown = await this.checkStatus();
    if (isKnown && !this.isPaid())
      this.messages.toast('The payment is not confirmed yet.', 3000, { onlyAtUrl: url });
  }

  /** Returns whether the payment's status could be loaded; undefined if the user has left the screen. */
  private async checkStatus({ quiet = false } = {}): Promise<boolean | undefined> {
    const checkedPayment = this.payment.value()!;
    const { mrcht_trnsn_ref_nu, dravo_trnsn_ref_nu, tcketId } = checkedPayment;
    this.isChecking.set(true);
    const url = currentUrl();
    const post = { bnk_upi_trns_ref_nu: mrcht_trnsn_ref_nu, dravo_trnsn_ref_nu, tcketId };
    const reply = await this.api.getReply<PaymentCheck>('public/web/verify/payment', {
      post,
      overlay: quiet,
    });
    this.isChecking.set(false);
    const result = reply?.status === 200 ? reply.data?.data?.finalResults : undefined;
    const hasLeft = this.destroyRef.destroyed || this.payment.value()?.tcketId !== tcketId;
    if (hasLeft && !isPaid(result)) return undefined;
    const { trns_sts, invce_id, rcpt_url } = result ?? {};
    const updated = await this.payments.save(checkedPayment, {
      ...(trns_sts && { trns_sts }),
      ...(invce_id && { invce_no: invce_id }),
      ...(rcpt_url && { rcpt_url }),
    });
    if (hasLeft) return undefined;
    this.payment.value.set(updated);
    this.isStatusUnknown.set(!result && !this.isPaid());
    if (this.isPaid() && (result || !isPaid(checkedPayment)))
      this.messages.toast('The payment is confirmed.', 3000, { outcome: 'success', onlyAtUrl: url });
    else if (!result && !quiet) {
      const why =
        reply?.message ||
        (this.isPaid() ? 'This could not be checked now.' : 'The payment status is unknown.');
      this.messages.toast(why, 4000, { outcome: 'failure', onlyAtUrl: url });
    }
    return !!result;
  }
}
