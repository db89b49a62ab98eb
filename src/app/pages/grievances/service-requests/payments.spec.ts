import { TestBed } from '@angular/core/testing';
import { Payment, Payments, isPaid } from './payments';

it('Payments.save() keeps a payment confirmed when a later status is "pending"', async () => {
  const payments = TestBed.inject(Payments);
  const known = { tcketId: 7, amount: 300, trns_sts: 'initiated' } as Payment;
  await payments.save(known);
  await payments.save(known, { trns_sts: 'success', invce_no: 'R7' });
  const now = await payments.save(known, { trns_sts: 'pending', begun: true });
  expect(now).toEqual({ ...known, trns_sts: 'success', invce_no: 'R7', begun: true });
  expect((await payments.readAll()).map(isPaid)).toEqual([true]);
});
