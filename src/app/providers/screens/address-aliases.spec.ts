import { environment } from '@environment';
import { ownAddress } from './address-aliases';

it.each([
  ['none', 'vehicle_tracking', '/app/tabs/vehicles/vehicleDetails'],
  ['app/tabs/vts/vehicleDetails', undefined, '/app/tabs/vehicles/vehicleDetails'],
  ['requests/underassessed/', undefined, '/planning/underassessed'],
  ['museums/list', undefined, '/monuments'],
  ['museums', 'constructor', undefined],
  ['', undefined, undefined],
])('the server names a screen %j, with the card %s: %s', (theirs, key, own) => {
  Object.assign(environment.screens, { '/museums/list': '/monuments' });
  expect(ownAddress(theirs, key)).toBe(own);
});
