import { environment } from '@environment';
import { toAppAddress } from './address-aliases';

it.each([
  ['none', 'vehicle_tracking', '/app/tabs/vehicles/vehicleDetails'],
  ['app/tabs/vts/vehicleDetails', undefined, '/app/tabs/vehicles/vehicleDetails'],
  ['requests/underassessed/', undefined, '/planning/underassessed'],
  ['museums/list', undefined, '/monuments'],
  ['museums', 'constructor', undefined],
  ['', undefined, undefined],
])('toAppAddress(%j, %j) returns %s', (theirs, key, own) => {
  Object.assign(environment.screens, { '/museums/list': '/monuments' });
  expect(toAppAddress(theirs, key)).toBe(own);
});
