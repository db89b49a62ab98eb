import type { Screen } from '../screen.ts';

const WORK = '/app/tabs/tickets/Location-Monitoring/sanitary';
const PLANT = '/app/tabs/tickets/Location-Monitoring/category/wtp';
const BEGUN = { wf: { wflw_id: 5008, wflw_nm: 'Bus Stand', mx_img_ct: 1 }, date: '24-12-2020' };
const READINGS = { wf: { wflw_id: 5014, wflw_nm: 'Hill Tank' }, date: '24-12-2020' };
const NEW_PLACE = { fnce_ctgry: { fnce_ctgry_id: 3, fnce_ctgry_nm: 'Public Toilets' } };
const STOP = { wflw_id: 5008, wflw_blck_spt_ky: 14008, fnce_nm: 'Bus Stand', lat: 16.5, lng: 80.6 };
const PLACE = { place: { ...STOP, Status: 'Active' }, heading: 'Public Toilets', kind: 3 };
const KIND = { fnce_ctgry_id: 3, fnce_ctgry_nm: 'Public Toilets' };
const COUNTED = { ...KIND, report: { svm_id: 501, date: '2026-12-24', places: [] } };
const BUS_STAND = { wflw_nm: 'Bus Stand', svm_nm: 'Gandhi Nagar-1', usr_id: 11 };
const ASSIGNED = { data: BUS_STAND, edit_in: 1, kind: 3 };
const DONE = { data: { wflw_rn_id: 5019, wflw_nm: 'Market Street' } };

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
  [PLANT, 'secretary', 'Choose a task from your list.'],
  [PLANT, 'secretary', 'Operator on duty', { record: READINGS }],
  [PLANT, 'secretary', 'నీటి రంగు', { record: READINGS, taps: ['10:00 - 14:00'] }],
  [`${WORK}/Assignment/CategoryWise`, 'commissioner', 'Bus Stand Toilets', { record: KIND }],
  [`${WORK}/Assignment/Schedule`, 'commissioner', 'Drain Repairs'],
  [`${WORK}/AssignPage`, 'commissioner', 'Gandhi Nagar-1', { record: ASSIGNED }],
  [`${WORK}/AssignPage`, 'commissioner', 'Lakshmi Devi', { record: ASSIGNED, taps: ['Edit'] }],
  [`${WORK}/CategoryDetails`, 'commissioner', 'Choose a category first.'],
  [`${WORK}/CategoryDetails`, 'commissioner', 'Assigned to Lakshmi Devi', { record: KIND }],
  [`${WORK}/CategoryDetails`, 'commissioner', 'Bus Stand Toilets', { record: COUNTED }],
  [`${WORK}/CategoryWiseRun`, 'secretary', 'Location - Temple Street'],
  [`${WORK}/categoryRunDetails`, 'commissioner', 'Daily, 06:00 to 10:00', { record: PLACE }],
  [`${WORK}/categoryRunDetails`, 'commissioner', 'Previous Reports', { record: PLACE, taps: ['Map'] }],
  [`${WORK}/categoryRunDetails`, 'commissioner', 'Farid Khan', { record: PLACE, taps: ['Escalate'] }],
  [`${WORK}/CreateTask`, 'secretary', 'Choose a category first.'],
  [`${WORK}/CreateTask`, 'secretary', 'Ward 12', { record: NEW_PLACE }],
  [`${WORK}/reports`, 'commissioner', 'Lake View-3'],
  [`${WORK}/runDetails`, 'secretary', 'Comments: Swept', { record: DONE }],
  [`${WORK}/wflw`, 'secretary', 'Community Toilets'],
  [`${WORK}/workRun`, 'secretary', 'Choose a task from your list.'],
  [`${WORK}/workRun`, 'secretary', 'Gandhi Nagar-1', { record: BEGUN }],
  [`${WORK}/workRun`, 'secretary', 'Enter Location Name', { record: BEGUN, taps: ['Add New Location'] }],
  [`${WORK}/workRun`, 'secretary', 'Stage Location', { record: BEGUN, taps: ['Map'] }],
];
