import type { Screen } from '../screen.ts';

const VISITS_ADDRESS = '/app/tabs/commisioners/field/visit';

export const screens: Screen[] = [
  [VISITS_ADDRESS, 'commissioner', 'All lamps of Lake Road', { taps: ['View All (3)'] }],
  [VISITS_ADDRESS, 'commissioner', 'Nandipura', { taps: ['View Location'] }],
  [VISITS_ADDRESS, 'commissioner', 'Meeting at the district office', { taps: ['Mark as Unavailable'] }],
  [`${VISITS_ADDRESS}/state-wise`, 'state', 'Half day: court hearing'],
  [`${VISITS_ADDRESS}/ulb-wise`, 'state', 'Choose a commissioner from the list.'],
  [`${VISITS_ADDRESS}/ulb-wise`, 'state', 'Pressure is low', { record: { data: { ulb_nm: 'Nandipura' } } }],
];
