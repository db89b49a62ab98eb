import { TestBed } from '@angular/core/testing';
import { Payment, Payments, isPaid } from './payments';

it('keeps what is confirmed, though a tab that knows less writes last', async () => {
  const payments = TestBed.inject(Payments);
  const known = { tcketId: 7, amount: 300, trns_sts: 'initiated' } as Payment;
  await payments.keep(known);
  await payments.keep(known, { trns_sts: 'success', invce_no: 'R7' });
  const now = await payments.keep(known, { trns_sts: 'pending', begun: true });
  expect(now).toEqual({ ...known, trns_sts: 'success', invce_no: 'R7', begun: true });
  expect((await payments.all()).map(isPaid)).toEqual([true]);
});
