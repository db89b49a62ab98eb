import type { Screen } from '../screen.ts';

const SERVICE_REQUEST = {
  tckt_id: 310004,
  tckt_sts_nm: 'Assigned',
  tckt_ctgry_nm: 'SEPTIC TANK CLEANING',
  lng_dscn_tx: 'Tank behind the clinic',
  tckt_dt: '12 Jan 2026, 10:00 am',
  wrd_nm: 'Ward 1',
  svm_nm: 'Gandhi Nagar-1',
  support_user_nm: 'Farid Khan',
};

export const screens: Screen[] = [
  ['/app/tabs/services', 'secretary', 'SEPTIC TANK CLEANING'],
  ['/app/tabs/services', 'secretary', 'BULK GARBAGE COLLECTION', { taps: ['Filter'] }],
  ['/app/tabs/services', 'secretary', 'Describe your Request', { taps: ['Create'] }],
  ['/app/tabs/services/inspections', 'secretary', 'SEPTIC TANK CLEANING'],
  ['/app/tabs/services/details', 'secretary', 'Ticket Created', { record: SERVICE_REQUEST }],
  ['/app/tabs/services/payment', 'secretary', 'No payment was begun'],
  ['/app/tabs/services/payments', 'secretary', 'No payment was begun'],
];
