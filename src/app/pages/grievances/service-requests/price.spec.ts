import { priceKey, priceOf } from './price';
import { ServiceCharge } from './service-requests.records';

const CHARGE: ServiceCharge = { trpsAmnt: 300, amntLst: [{ lbl: 'Up to 100 kg', value: 500 }] };
const TEXTS: ServiceCharge = { amntLst: [{ lbl: 'Up to 100 kg', value: '500.00' }] };
const [SEPTIC, BULK] = ['Septic Tank Cleaning', 'BULK GARBAGE COLLECTION'];

it('finds the key of a service in any letter case', () => {
  expect([SEPTIC, BULK, 'Tree Cutting', undefined].map(priceKey)).toEqual(['SEPTIC', 'BULK_GARB', '', '']);
});

it.each([
  ['trips', SEPTIC, CHARGE, { trps: '3' }, 900],
  ['trips that cost paise', SEPTIC, { trpsAmnt: 99.9 }, { trps: '3' }, 299.7],
  ['a price that comes as a text', BULK, TEXTS, { grbge_wgt: 'Up to 100 kg' }, 500],
  ['no trip', SEPTIC, CHARGE, { trps: '0' }, undefined],
  ['fewer than none', SEPTIC, CHARGE, { trps: '-2' }, undefined],
  ['half a trip', SEPTIC, CHARGE, { trps: '1.5' }, undefined],
  ['an unknown price', SEPTIC, null, { trps: '1' }, undefined],
  ['a weight, whatever the trips', BULK, CHARGE, { trps: '3', grbge_wgt: 'Up to 100 kg' }, 500],
  ['a weight that is no longer offered', BULK, CHARGE, { grbge_wgt: 'Up to 50 kg' }, undefined],
])('%s', (_, service, charge, typed, price) => expect(priceOf(service, charge, typed)).toBe(price));
