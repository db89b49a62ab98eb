import { priceKeyOf, priceOf } from './price';
import { ServiceCharge } from './service-requests.records';

const CHARGE: ServiceCharge = { trpsAmnt: 300, amntLst: [{ lbl: 'Up to 100 kg', value: 500 }] };
const TEXTS: ServiceCharge = { amntLst: [{ lbl: 'Up to 100 kg', value: '500.00' }] };
const [SEPTIC, BULK] = ['Septic Tank Cleaning', 'BULK GARBAGE COLLECTION'];

it('priceKeyOf() ignores the letter case of the service', () => {
  expect([SEPTIC, BULK, 'Tree Cutting', undefined].map(priceKeyOf)).toEqual(['SEPTIC', 'BULK_GARB', '', '']);
});

it.each([
  ['three trips', SEPTIC, CHARGE, { trps: '3' }, 900],
  ['three trips at 99.9 each', SEPTIC, { trpsAmnt: 99.9 }, { trps: '3' }, 299.7],
  ['a price that the server sends as a text', BULK, TEXTS, { grbge_wgt: 'Up to 100 kg' }, 500],
  ['0 trips', SEPTIC, CHARGE, { trps: '0' }, undefined],
  ['a negative number of trips', SEPTIC, CHARGE, { trps: '-2' }, undefined],
  ['1.5 trips', SEPTIC, CHARGE, { trps: '1.5' }, undefined],
  ['a service without a known price', SEPTIC, null, { trps: '1' }, undefined],
  [
    'a service that is charged by weight, not by trips',
    BULK,
    CHARGE,
    { trps: '3', grbge_wgt: 'Up to 100 kg' },
    500,
  ],
  ['a weight that is no longer offered', BULK, CHARGE, { grbge_wgt: 'Up to 50 kg' }, undefined],
])('priceOf() returns $4 for %s', (_, service, charge, typed, price) =>
  expect(priceOf(service, charge, typed)).toBe(price),
);
