import type { Screen } from '../screen.ts';

const ROAD = { rd_id: 301, rd_nm: 'Market Street', rd_typ_nm: 'Cement', svm_id: 501, wrk_aprvd_in: 0 };
const SURVEY_AREA = { ulb: { ulb_nm: 'Nandipura' }, svm: { svm_id: 501, svm_nm: 'Gandhi Nagar-1' } };
const POTHOLE = 'Road Repair Works ID : 1001';

export const screens: Screen[] = [
  ['/potholes', 'engineer', 'Create'],
  ['/potholes/PotholesDetails', 'engineer', 'Market Street (Cement)', { record: SURVEY_AREA }],
  ['/potholes/PotholesDetails', 'engineer', '8. Ring Road', { record: SURVEY_AREA, taps: ['Select Road'] }],
  ['/potholes/addpotholes', 'engineer', 'Choose a road from the list.'],
  ['/potholes/addpotholes', 'engineer', 'Length : 0.6m', { record: ROAD }],
  ['/potholes/addpotholes', 'engineer', 'Geo coordinates', { record: ROAD, taps: [POTHOLE] }],
  ['/potholes/addpotholes', 'engineer', 'Save', { record: ROAD, taps: [POTHOLE, 'Edit'] }],
  ['/potholes/addpotholes', 'engineer', 'Short View', { record: ROAD, taps: ['Add Road Repair Work'] }],
];
