import type { Screen } from '../screen.ts';

const SANITATION_ADDRESS = '/app/tabs/tickets/Location-Monitoring/sanitary';
const WATER_PLANTS_ADDRESS = '/app/tabs/tickets/Location-Monitoring/category/wtp';
const STARTED_TASK = { wf: { wflw_id: 5008, wflw_nm: 'Bus Stand', mx_img_ct: 1 }, date: '24-12-2020' };
const PLANT_TASK = { wf: { wflw_id: 5014, wflw_nm: 'Hill Tank' }, date: '24-12-2020' };
const KIND_OF_NEW_PLACE = { fnce_ctgry: { fnce_ctgry_id: 3, fnce_ctgry_nm: 'Public Toilets' } };
const BUS_STAND_PLACE = {
  wflw_id: 5008,
  wflw_blck_spt_ky: 14008,
  fnce_nm: 'Bus Stand',
  lat: 16.5,
  lng: 80.6,
};
const OPENED_PLACE = { place: { ...BUS_STAND_PLACE, Status: 'Active' }, heading: 'Public Toilets', kind: 3 };
const TASK_KIND = { fnce_ctgry_id: 3, fnce_ctgry_nm: 'Public Toilets' };
const TASK_KIND_WITH_REPORT = { ...TASK_KIND, report: { svm_id: 501, date: '2026-12-24', places: [] } };
const BUS_STAND_TASK = { wflw_nm: 'Bus Stand', svm_nm: 'Gandhi Nagar-1', usr_id: 11 };
const ASSIGNED_TASK = { data: BUS_STAND_TASK, edit_in: 1, kind: 3 };
const FINISHED_TASK = { data: { wflw_rn_id: 5019, wflw_nm: 'Market Street' } };

export const screens: Screen[] = [
  ['/app/tabs/tickets/Location-Monitoring', 'commissioner', 'STREET SWEEPING'],
  ['/app/tabs/tickets/Location-Monitoring/Construction', 'secretary', 'Choose a category first.'],
  [
    '/app/tabs/tickets/Location-Monitoring/Construction',
    'secretary',
    'Misuse of land',
    { record: { tckt_ctgry_id: 106 } },
  ],
  [
    '/app/tabs/tickets/Location-Monitoring/Construction',
    'commissioner',
    'Select Ward',
    { record: { tckt_ctgry_id: 106 } },
  ],
  ['/app/tabs/tickets/Location-Monitoring/category/stp', 'plant', 'Landfill Waste'],
  [WATER_PLANTS_ADDRESS, 'secretary', 'Choose a task from your list.'],
  [WATER_PLANTS_ADDRESS, 'secretary', 'Operator on duty', { record: PLANT_TASK }],
  [WATER_PLANTS_ADDRESS, 'secretary', 'నీటి రంగు', { record: PLANT_TASK, taps: ['10:00 - 14:00'] }],
  [
    `${SANITATION_ADDRESS}/Assignment/CategoryWise`,
    'commissioner',
    'Bus Stand Toilets',
    { record: TASK_KIND },
  ],
  [`${SANITATION_ADDRESS}/Assignment/Schedule`, 'commissioner', 'Drain Repairs'],
  [`${SANITATION_ADDRESS}/AssignPage`, 'commissioner', 'Gandhi Nagar-1', { record: ASSIGNED_TASK }],
  [
    `${SANITATION_ADDRESS}/AssignPage`,
    'commissioner',
    'Lakshmi Devi',
    { record: ASSIGNED_TASK, taps: ['Edit'] },
  ],
  [`${SANITATION_ADDRESS}/CategoryDetails`, 'commissioner', 'Choose a category first.'],
  [
    `${SANITATION_ADDRESS}/CategoryDetails`,
    'commissioner',
    'Assigned to Lakshmi Devi',
    { record: TASK_KIND },
  ],
  [
    `${SANITATION_ADDRESS}/CategoryDetails`,
    'commissioner',
    'Bus Stand Toilets',
    { record: TASK_KIND_WITH_REPORT },
  ],
  [`${SANITATION_ADDRESS}/CategoryWiseRun`, 'secretary', 'Location - Temple Street'],
  [
    `${SANITATION_ADDRESS}/categoryRunDetails`,
    'commissioner',
    'Daily, 06:00 to 10:00',
    { record: OPENED_PLACE },
  ],
  [
    `${SANITATION_ADDRESS}/categoryRunDetails`,
    'commissioner',
    'Previous Reports',
    { record: OPENED_PLACE, taps: ['Map'] },
  ],
  [
    `${SANITATION_ADDRESS}/categoryRunDetails`,
    'commissioner',
    'Farid Khan',
    { record: OPENED_PLACE, taps: ['Escalate'] },
  ],
  [`${SANITATION_ADDRESS}/CreateTask`, 'secretary', 'Choose a category first.'],
  [`${SANITATION_ADDRESS}/CreateTask`, 'secretary', 'Ward 12', { record: KIND_OF_NEW_PLACE }],
  [`${SANITATION_ADDRESS}/reports`, 'commissioner', 'Lake View-3'],
  [`${SANITATION_ADDRESS}/runDetails`, 'secretary', 'Comments: Swept', { record: FINISHED_TASK }],
  [`${SANITATION_ADDRESS}/wflw`, 'secretary', 'Community Toilets'],
  [`${SANITATION_ADDRESS}/workRun`, 'secretary', 'Choose a task from your list.'],
  [`${SANITATION_ADDRESS}/workRun`, 'secretary', 'Gandhi Nagar-1', { record: STARTED_TASK }],
  [
    `${SANITATION_ADDRESS}/workRun`,
    'secretary',
    'Enter Location Name',
    { record: STARTED_TASK, taps: ['Add New Location'] },
  ],
  [`${SANITATION_ADDRESS}/workRun`, 'secretary', 'Stage Location', { record: STARTED_TASK, taps: ['Map'] }],
];
