import { TestBed } from '@angular/core/testing';
import { Payment, Payments, appLinkOf, isPaid, isUnderWay } from './payments';

const links = [
  'https://gateway.example/r/1',
  'upi://pay?am=300',
  'paytown://pay?am=300',
  '/uploads/receipt.pdf',
];
const traps = ['javascript:alert(1)', ' java\nscript:alert(1)', 'data:text/html,x', 'Intent:#Intent;end', ''];

it('opens payment apps by any scheme that runs nothing', () => {
  expect([...links, ...traps, undefined].filter(appLinkOf)).toEqual(links.slice(0, 3));
});

it.each([
  [{ trns_sts: 'initiated' }, false],
  [{ trns_sts: 'initiated', begun: true }, true],
  [{ trns_sts: 'PENDING' }, true],
  [{ trns_sts: 'failed' }, false],
  [{}, false],
])('%o is under way: %s', (payment, isIt) => expect(isUnderWay(payment as never)).toBe(isIt));

it('keeps what is confirmed, though a tab that knows less writes last', async () => {
  const payments = TestBed.inject(Payments);
  const known = { tcketId: 7, amount: 300, trns_sts: 'initiated' } as Payment;
  await payments.keep(known);
  await payments.keep(known, { trns_sts: 'success', invce_no: 'R7' });
  const now = await payments.keep(known, { trns_sts: 'pending', begun: true });
  expect(now).toEqual({ ...known, trns_sts: 'success', invce_no: 'R7', begun: true });
  expect((await payments.all()).map(isPaid)).toEqual([true]);
});
