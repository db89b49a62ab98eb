import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { requestOf, settle, tap, until } from '@testing/server';
import { Payment, Payments } from './payments';
import ServicePaymentPage from './service-payment.page';

const KNOWN = { tcketId: 7, amount: 300, trns_sts: 'initiated', begun: true } as Payment;

it('ServicePaymentPage offers no payment app when the payment has been confirmed meanwhile', async () => {
  await TestBed.inject(Payments).save(KNOWN);
  const screen = TestBed.createComponent(ServicePaymentPage);
  screen.componentRef.setInput('tckt_id', '7');
  screen.autoDetectChanges();
  enterScreen(screen);
  const verify = async (trns_sts: string) => {
    const request = await until(() => requestOf('public/web/verify/payment', 'POST'));
    request.flush({ status: 200, data: { data: { finalResults: { trns_sts } } } });
  };
  const buttons = () =>
    [...screen.nativeElement.querySelectorAll('ion-footer ion-button')] as HTMLIonButtonElement[];
  await verify('pending');
  await until(() => expect(buttons().map(({ disabled }) => disabled)).toEqual([false, false]));
  buttons()[1].click();
  await verify('pending');
  await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
  await verify('success');
  await until(() => expect(document.querySelector('ion-toast')?.message).toBe('The payment is confirmed.'));
  expect(screen.nativeElement.querySelector('app-sheet.open')).toBeNull();
});

it.each([
  [
    'offers the payment apps after "PAY" when the payment is pending',
    { status: 200, data: { data: { finalResults: { trns_sts: 'pending' } } } },
    true,
  ],
  ['offers the payment apps after "PAY" when the server refuses the check', { status: 500 }, true],
  [
    'shows a toast after "PAY" when the payment is already confirmed',
    { status: 200, data: { data: { finalResults: { trns_sts: 'success' } } } },
    false,
  ],
])('ServicePaymentPage %s', async (_, reply, isOffered) => {
  await TestBed.inject(Payments).save({ ...KNOWN, begun: undefined });
  const screen = TestBed.createComponent(ServicePaymentPage);
  screen.componentRef.setInput('tckt_id', '7');
  screen.autoDetectChanges();
  enterScreen(screen);
  await tap(() => screen.nativeElement.querySelector('ion-footer ion-button:last-child'));
  (await until(() => requestOf('public/web/verify/payment', 'POST'))).flush(reply);
  const isOpen = () => !!screen.nativeElement.querySelector('app-sheet.open');
  const isConfirmed = () => document.querySelector('ion-toast')?.message === 'The payment is confirmed.';
  await until(() => expect([isOpen(), isConfirmed()]).toEqual([isOffered, !isOffered]));
});

it.each(['success', 'pending'])(
  'ServicePaymentPage shows no toast for the status "%s" after the user has left the screen',
  async (trns_sts) => {
    const payments = TestBed.inject(Payments);
    await payments.save(KNOWN);
    const screen = TestBed.createComponent(ServicePaymentPage);
    screen.componentRef.setInput('tckt_id', '7');
    screen.autoDetectChanges();
    enterScreen(screen);
    const request = await until(() => requestOf('public/web/verify/payment', 'POST'));
    screen.destroy();
    await payments.save(KNOWN, { amount: 400 });
    request.flush({ status: 200, data: { data: { finalResults: { trns_sts } } } });
    const expected = { ...KNOWN, amount: 400, trns_sts: trns_sts === 'success' ? trns_sts : 'initiated' };
    await until(async () => expect(await payments.read(7)).toEqual(expected));
    await settle(50);
    expect(await payments.read(7)).toEqual(expected);
    expect(document.querySelector('ion-toast')).toBeNull();
  },
);
