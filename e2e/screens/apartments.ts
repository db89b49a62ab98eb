import type { Screen } from '../screen.ts';

const APARTMENT = { aprtmnt_id: 1001, aprtmnt_nm: 'Lotus Residency', tu_id: 5010 };

export const screens: Screen[] = [
  ['/apartments/details', 'secretary', 'Choose an apartment from the list.'],
  ['/apartments/details', 'secretary', 'HH5010001', { record: APARTMENT }],
  ['/apartments/details', 'secretary', 'Add to Apartment', { record: APARTMENT, taps: ['Select Doors'] }],
  ['/apartments/list', 'secretary', 'Lotus Residency'],
  ['/apartments/list', 'secretary', 'No.of Floors', { taps: ['Add'] }],
];
