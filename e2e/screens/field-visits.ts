import type { Screen } from '../screen.ts';

const VISITS = '/app/tabs/commisioners/field/visit';

export const screens: Screen[] = [
  [VISITS, 'commissioner', 'All lamps of Lake Road', { taps: ['View All (3)'] }],
  [VISITS, 'commissioner', 'Nandipura', { taps: ['View Location'] }],
  [VISITS, 'commissioner', 'Meeting at the district office', { taps: ['Mark as Unavailable'] }],
  [`${VISITS}/state-wise`, 'state', 'Half day: court hearing'],
  [`${VISITS}/ulb-wise`, 'state', 'Choose a commissioner from the list.'],
  [`${VISITS}/ulb-wise`, 'state', 'Pressure is low', { record: { data: { ulb_nm: 'Nandipura' } } }],
];
