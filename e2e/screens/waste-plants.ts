import type { Screen } from '../screen.ts';

const PLANT = {
  plnt_id: 301,
  plnt_nm: 'Nandipura Compost',
  plnt_ctgry_id: 1,
  plnt_type_id: 1,
  plnt_type_nm: 'Compost Plant',
  wste_typ_id: 2,
  wste_typ_nm: 'Wet Waste',
};
const HOME = '/wastemanagment/plant-home';
const DAYS = '/app/tabs/wasteprocessing';

export const screens: Screen[] = [
  ['/wastemanagment/selectplant', 'plant', 'Nandipura Compost'],
  ['/wastemanagment/selectplant', 'state', 'River Side STP', { record: { hndlr_tx: 'stp' } }],
  ['/wastemanagment/state-home', 'state', 'Sewage Treatment Plant'],
  [HOME, 'plant', 'Choose a plant from the list.'],
  [HOME, 'plant', 'Total Received', { record: PLANT }],
  [HOME, 'plant', 'Previous Waste', { record: PLANT, taps: ["Click here to update today's data"] }],
  [
    HOME,
    'plant',
    'All entries need to be in Metric Tons.',
    { record: PLANT, taps: ['Click here to check history'] },
  ],
  [HOME, 'state', 'Sunitha P. 9000000152', { record: PLANT, taps: ['Plant Profile'] }],
  [HOME, 'state', 'Nandipura History', { record: PLANT, taps: ['Nandipura'] }],
  ['/wastemanagment/ulb-home', 'plant', 'Nandipura Compost'],
  ['/wastemanagment/addnewplant', 'state', 'Select Plant Type'],
  ['/wastemanagment/addnewplant', 'plant', 'Technician Name', { record: PLANT }],
  [DAYS, 'plant', 'Choose a plant from the list.'],
  [DAYS, 'plant', 'ULBs UPDATED', { record: PLANT }],
  [`${DAYS}/selectplant`, 'commissioner', 'River Side STP'],
  [`${DAYS}/plant-home`, 'commissioner', 'River Side STP'],
];
