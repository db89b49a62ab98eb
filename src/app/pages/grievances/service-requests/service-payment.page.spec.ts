import { TestBed } from '@angular/core/testing';
import { enter } from '@testing/screen';
import { requestOf, settle, until } from '@testing/server';
import { Payment, Payments } from './payments';
import { ServicePaymentPage } from './service-payment.page';

const KNOWN = { tcketId: 7, amount: 300, trns_sts: 'initiated', begun: true } as Payment;

it.each(['success', 'pending'])(
  'keeps nothing but a success once it is left, and says nothing: %s',
  async (trns_sts) => {
    const payments = TestBed.inject(Payments);
    await payments.keep(KNOWN);
    const screen = TestBed.createComponent(ServicePaymentPage);
    screen.componentRef.setInput('tckt_id', '7');
    screen.autoDetectChanges();
    enter(screen);
    const asked = await until(() => requestOf('public/web/verify/payment', 'POST'));
    screen.destroy();
    await payments.keep(KNOWN, { amount: 400 });
    asked.flush({ status: 200, data: { data: { finalResults: { trns_sts } } } });
    const expected = { ...KNOWN, amount: 400, trns_sts: trns_sts === 'success' ? trns_sts : 'initiated' };
    await until(async () => expect(await payments.of(7)).toEqual(expected));
    await settle(50);
    expect(await payments.of(7)).toEqual(expected);
    expect(document.querySelector('ion-toast')).toBeNull();
  },
);
