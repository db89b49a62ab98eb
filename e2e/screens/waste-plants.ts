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
const PLANT_ADDRESS = '/wastemanagment/plant-home';
const PROCESSING_ADDRESS = '/app/tabs/wasteprocessing';

export const screens: Screen[] = [
  ['/wastemanagment/selectplant', 'plant', 'Nandipura Compost'],
  ['/wastemanagment/selectplant', 'state', 'River Side STP', { record: { hndlr_tx: 'stp' } }],
  ['/wastemanagment/state-home', 'state', 'Sewage Treatment Plant'],
  [PLANT_ADDRESS, 'plant', 'Choose a plant from the list.'],
  [PLANT_ADDRESS, 'plant', 'Total Received', { record: PLANT }],
  [PLANT_ADDRESS, 'plant', 'Previous Waste', { record: PLANT, taps: ["Click here to update today's data"] }],
  [
    PLANT_ADDRESS,
    'plant',
    'All entries need to be in Metric Tons.',
    { record: PLANT, taps: ['Click here to check history'] },
  ],
  [PLANT_ADDRESS, 'state', 'Sunitha P. 9000000152', { record: PLANT, taps: ['Plant Profile'] }],
  [PLANT_ADDRESS, 'state', 'Nandipura History', { record: PLANT, taps: ['Nandipura'] }],
  ['/wastemanagment/ulb-home', 'plant', 'Nandipura Compost'],
  ['/wastemanagment/addnewplant', 'state', 'Select Plant Type'],
  ['/wastemanagment/addnewplant', 'plant', 'Technician Name', { record: PLANT }],
  [PROCESSING_ADDRESS, 'plant', 'Choose a plant from the list.'],
  [PROCESSING_ADDRESS, 'plant', 'ULBs UPDATED', { record: PLANT }],
  [`${PROCESSING_ADDRESS}/selectplant`, 'commissioner', 'River Side STP'],
  [`${PROCESSING_ADDRESS}/plant-home`, 'commissioner', 'River Side STP'],
];
