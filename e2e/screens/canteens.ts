import type { Screen } from '../screen.ts';

const CANTEENS_ADDRESS = '/app/tabs/kavelo-canteen';
const CANTEEN = { lctn_id: 1001, lctn_nm: 'Bus Stand', lctn_cd: 'KC-11', svm_nm: 'Gandhi Nagar-1' };

export const screens: Screen[] = [
  [CANTEENS_ADDRESS, 'secretary', 'KC-11'],
  [CANTEENS_ADDRESS, 'secretary', 'Estimated so far', { taps: ['Submit photos'] }],
  [CANTEENS_ADDRESS, 'engineer', 'Date of the next stage', { taps: ['Forward to next stage'] }],
  [`${CANTEENS_ADDRESS}/details`, 'secretary', 'Choose a canteen from the list.'],
  [`${CANTEENS_ADDRESS}/details`, 'secretary', 'Stage : Design approved', { record: CANTEEN }],
];
