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
const PLANT_HOME = '/wastemanagment/plant-home';
const PROCESSING_DAYS = '/app/tabs/wasteprocessing';

export const screens: Screen[] = [
  ['/wastemanagment/selectplant', 'plant', 'Nandipura Compost'],
  ['/wastemanagment/selectplant', 'state', 'River Side STP', { record: { hndlr_tx: 'stp' } }],
  ['/wastemanagment/state-home', 'state', 'Sewage Treatment Plant'],
  [PLANT_HOME, 'plant', 'Choose a plant from the list.'],
  [PLANT_HOME, 'plant', 'Total Received', { record: PLANT }],
  [PLANT_HOME, 'plant', 'Previous Waste', { record: PLANT, taps: ["Click here to update today's data"] }],
  [
    PLANT_HOME,
    'plant',
    'All entries need to be in Metric Tons.',
    { record: PLANT, taps: ['Click here to check history'] },
  ],
  [PLANT_HOME, 'state', 'Sunitha P. 9000000152', { record: PLANT, taps: ['Plant Profile'] }],
  [PLANT_HOME, 'state', 'Nandipura History', { record: PLANT, taps: ['Nandipura'] }],
  ['/wastemanagment/ulb-home', 'plant', 'Nandipura Compost'],
  ['/wastemanagment/addnewplant', 'state', 'Select Plant Type'],
  ['/wastemanagment/addnewplant', 'plant', 'Technician Name', { record: PLANT }],
  [PROCESSING_DAYS, 'plant', 'Choose a plant from the list.'],
  [PROCESSING_DAYS, 'plant', 'ULBs UPDATED', { record: PLANT }],
  [`${PROCESSING_DAYS}/selectplant`, 'commissioner', 'River Side STP'],
  [`${PROCESSING_DAYS}/plant-home`, 'commissioner', 'River Side STP'],
];
