import type { Screen } from '../screen.ts';

const ROAD = { rd_id: 6101, rd_nm: 'Lake Road', mdn_in: 1, trgt_mdn: 120, trgt_nt_mdn: 80 };
const TREE_POINT = {
  cvrge_id: 61011,
  rd_nm: 'Lake Road',
  tree_in: 2,
  tree_tx: 'To be planted',
  lat: 16.506,
  lng: 80.628,
};

export const screens: Screen[] = [
  ['/green-coverage', 'secretary', 'Lake Road'],
  ['/green-coverage/add', 'secretary', 'Previous Entries', { record: ROAD }],
  ['/green-coverage/add', 'secretary', 'saplings', { record: ROAD, taps: ['View Comments'] }],
  ['/green-coverage/details', 'secretary', 'Tree data not available.'],
  ['/green-coverage/details', 'secretary', 'Tap to Add Photo', { record: TREE_POINT, taps: ['Add Plant'] }],
];
