import type { Screen } from '../screen.ts';

const CANTEENS = '/app/tabs/kavelo-canteen';
const SITE = { lctn_id: 1001, lctn_nm: 'Bus Stand', lctn_cd: 'KC-11', svm_nm: 'Gandhi Nagar-1' };

export const screens: Screen[] = [
  [CANTEENS, 'secretary', 'KC-11'],
  [CANTEENS, 'secretary', 'Estimated so far', { taps: ['Submit photos'] }],
  [CANTEENS, 'engineer', 'Date of the next stage', { taps: ['Forward to next stage'] }],
  [`${CANTEENS}/details`, 'secretary', 'Choose a canteen from the list.'],
  [`${CANTEENS}/details`, 'secretary', 'Stage : Design approved', { record: SITE }],
];
