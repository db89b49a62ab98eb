import type { Screen } from '../screen.ts';

const LIST = '/app/tabs/kavelo-canteen';
const SITE = { lctn_id: 1001, lctn_nm: 'Bus Stand', lctn_cd: 'KC-11', svm_nm: 'Gandhi Nagar-1' };

export const screens: Screen[] = [
  [LIST, 'secretary', 'KC-11'],
  [LIST, 'secretary', 'Estimated so far', { taps: ['Submit photos'] }],
  [LIST, 'engineer', 'Date of the next stage', { taps: ['Forward to next stage'] }],
  [`${LIST}/details`, 'secretary', 'Choose a canteen from the list.'],
  [`${LIST}/details`, 'secretary', 'Stage : Design approved', { record: SITE }],
];
