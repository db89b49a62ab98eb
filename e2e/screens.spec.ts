import { expect, test } from '@playwright/test';
import type { Route } from '@playwright/test';
import { barriers, errorsOf, misfits, settling } from './screen-checks.ts';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';

interface More {
  /** what is tapped to open it, one after the other, by its name or text: for modals and sheets */
  taps?: string[];
  /** what the screen before it hands over */
  record?: object;
}

const VISITS = '/app/tabs/commisioners/field/visit';
const COLLECTION = '/app/tabs/d2dcollections';
const WORK = '/app/tabs/tickets/Location-Monitoring/sanitary';
const PLANT = '/app/tabs/tickets/Location-Monitoring/category/wtp';
/** A task on a day of its own. */
const BEGUN = { wf: { wflw_id: 5008, wflw_nm: 'Bus Stand', mx_img_ct: 1 }, date: '24-12-2020' };
const READINGS = { wf: { wflw_id: 5014, wflw_nm: 'Hill Tank' }, date: '24-12-2020' };
const NEW_PLACE = { fnce_ctgry: { fnce_ctgry_id: 3, fnce_ctgry_nm: 'Public Toilets' } };
const STOP = { wflw_id: 5008, wflw_blck_spt_ky: 14008, fnce_nm: 'Bus Stand', lat: 16.5, lng: 80.6 };
const PLACE = { place: { ...STOP, Status: 'Active' }, heading: 'Public Toilets' };
const KIND = { fnce_ctgry_id: 3, fnce_ctgry_nm: 'Public Toilets' };
const COUNTED = { ...KIND, report: { svm_id: 501, date: '2026-12-24', places: [] } };
const ASSIGNED = { data: { wflw_nm: 'Bus Stand', svm_nm: 'Gandhi Nagar-1', usr_id: 11 }, edit_in: 1 };
const DONE = { data: { wflw_rn_id: 5017, wflw_nm: 'Market Street' } };
const TEMPLE = 'Temple Street (Tar)';
const REPAIR = 'Repair, Temple Street';

/** What the dashboard's card hands over. */
const STAFF = { TOT_SEC_EMP_CNT: 8, TOT_SEC_EMP_IN: 7, TOT_SEC_VV_CNT: 40, TOT_VOL_IN: 36 };
const ATTENDANCE_CARD = {
  handlerData: { counts: STAFF, result: [{ SECRETARIAT_NAME: 'Old Fort-9', ...STAFF }] },
};

/** A road of the engineer's secretariat. */
const ROAD = { rd_id: 301, rd_nm: 'Market Street', rd_typ_nm: 'Cement', svm_id: 501, wrk_aprvd_in: 0 };
const SURVEY = { ulb: { ulb_nm: 'Nandipura' }, svm: { svm_id: 501, svm_nm: 'Gandhi Nagar-1' } };
const POTHOLE = 'Road Repair Works ID : 1001';
const GATES_CARD = { handlerData: [{ svm_nm: 'Old Fort-9', tot_gtes: 3, res_gts: 3, res_cvrd: 1 }] };
const APARTMENT = { aprtmnt_id: 1001, aprtmnt_nm: 'Lotus Residency', tu_id: 5010 };

/**
 * Every screen, by address: who opens it ('-' is nobody), and a text that must be seen there, if possible
 * one that the server sends.
 */
const SCREENS: [address: string, account: AccountName | '-', seen: string, more?: More][] = [
  ['/account', '-', 'Account'],
  ['/app/tabs/about', 'secretary', 'Government of Ostrav'],
  ['/app/tabs/alerts', 'secretary', '#GRV1204531'],
  ['/app/tabs/alerts', 'secretary', 'For Next 7 Days', { taps: ['Filter'] }],
  ['/app/tabs/alerts/session/1', 'secretary', 'Kiran Rao'],
  ['/app/tabs/attendance', 'commissioner', 'Station Road-4'],
  ['/app/tabs/attendance', 'state', 'Devanagar'],
  ['/app/tabs/attendance/attendanceDtls', 'commissioner', 'Choose a secretariat from the list.'],
  ['/app/tabs/attendance/attendanceDtls', 'secretary', 'Padma Rao'],
  ['/app/tabs/attendance/attendanceDtls', 'secretary', 'Attendance overall Month', { taps: ['Padma Rao'] }],
  ['/app/tabs/attendance/employeattendance', 'secretary', 'Monthly Checkin Details'],
  [
    '/app/tabs/attendance/employeattendance',
    'secretary',
    'Leave',
    { record: { frmr_dtls: { emple_id: 10001 } } },
  ],
  ['/app/tabs/attendance/svmattendance', 'commissioner', 'Station Road-4'],
  ['/app/tabs/attendance/svmattendance', 'commissioner', 'Old Fort-9', { record: ATTENDANCE_CARD }],
  ['/app/tabs/attendance/svmattendance', 'state', 'Ostrav East'],
  ['/app/tabs/attendance/svmattendanceDtls', 'commissioner', 'Station Road-4'],
  ['/app/tabs/attendance/svmattendanceDtls', 'secretary', 'Padma Begum'],
  [VISITS, 'commissioner', 'All lamps of Lake Road', { taps: ['View All (3)'] }],
  [VISITS, 'commissioner', 'Nandipura', { taps: ['View Location'] }],
  [VISITS, 'commissioner', 'Meeting at the district office', { taps: ['Mark as Unavailable'] }],
  [`${VISITS}/state-wise`, 'state', 'Half day: court hearing'],
  [`${VISITS}/ulb-wise`, 'state', 'Choose a commissioner from the list.'],
  [`${VISITS}/ulb-wise`, 'state', 'Pressure is low', { record: { data: { ulb_nm: 'Nandipura' } } }],
  [COLLECTION, 'secretary', '/ 224'],
  [`${COLLECTION}/garbageDtls`, 'secretary', 'Old Fort-9', { record: GATES_CARD }],
  [`${COLLECTION}/garbageDtls`, 'secretary', 'Temple Street [45]', { taps: ['Streets'] }],
  [
    `${COLLECTION}/garbageDtls`,
    'secretary',
    'Coverage overall Month',
    { taps: ['Streets', 'Temple Street [45]', '6-15'] },
  ],
  [`${COLLECTION}/hsehldWstSgrtn`, 'commissioner', '6010'],
  [`${COLLECTION}/hsehldWstSgrtn`, 'state', 'Devanagar'],
  [`${COLLECTION}/svmhsehldWstSgrtn`, 'commissioner', 'Station Road-4'],
  [`${COLLECTION}/svmhsehldWstSgrtn`, 'secretary', 'Total Houses', { taps: ['Add'] }],
  [`${COLLECTION}/svmhsehldWstSgrtn`, 'state', 'ULB : Nandipura', { taps: ['Nandipura'] }],
  [`${COLLECTION}/ward-sachivalyam`, 'commissioner', 'Lake View-3'],
  ['/app/tabs/grievances', 'commissioner', 'Registered'],
  ['/app/tabs/grievances', 'secretary', 'Garbage Not Collected'],
  ['/app/tabs/grievances', 'secretary', 'Apply', { taps: ['Filter'] }],
  ['/app/tabs/grievances/Escalated', 'commissioner', 'Escalated To Farid Khan'],
  ['/app/tabs/grievances/header', 'secretary', 'Grievances'],
  ['/app/tabs/grievances/search', 'secretary', 'Please enter your phone number'],
  ['/app/tabs/grievances/Ulbsvms/List', 'commissioner', 'Station Road-4'],
  ['/app/tabs/grievances/Ulbsvms/List', 'state', 'Devanagar'],
  ['/app/tabs/home', 'commissioner', '89.13%'],
  ['/app/tabs/kpi-dashboard', 'secretary', 'Key Figures'],
  ['/app/tabs/notifications', 'secretary', 'New ticket for you'],
  ['/app/tabs/profile', 'secretary', 'secretary@nandipura.example'],
  ['/app/tabs/profile', 'secretary', 'Email', { taps: ['Edit Profile'] }],
  ['/app/tabs/tavrol', 'secretary', 'Anita Joseph'],
  ['/app/tabs/tavrol/details', 'secretary', 'Choose a record from the list.'],
  ['/app/tabs/tavrol/details', 'secretary', 'Padma R.', { record: { ownr_nm: 'Padma R.' } }],
  ['/app/tabs/tickets', 'commissioner', 'Secretary Attendance'],
  ['/app/tabs/tickets', 'secretary', 'Volunteers attendance'],
  ['/app/tabs/tickets/department', 'commissioner', 'Volunteers attendance'],
  ['/app/tabs/tickets/Escalated', 'secretary', 'Street Not Swept'],
  ['/app/tabs/tickets/Location-Monitoring', 'commissioner', 'STREET SWEEPING'],
  ['/app/tabs/tickets/Location-Monitoring/Construction', 'secretary', 'Choose a category first.'],
  [
    '/app/tabs/tickets/Location-Monitoring/Construction',
    'secretary',
    'Misuse of land',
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
  ['/app/tabs/vehicles', 'secretary', 'Tipper TP-14'],
  ['/app/tabs/vehicles', 'secretary', 'Close', { taps: ['View On Map'] }],
  ['/app/tabs/vehicles/vehicleDetails', 'secretary', 'Auto AT-07'],
  ['/assesmentsmapping', 'engineer', 'Owner Name:Imran S.'],
  ['/assesmentsmapping', 'engineer', 'Ring Road', { taps: ['1-Assesment number:1050101000'] }],
  ['/apartments/details', 'secretary', 'Choose an apartment from the list.'],
  ['/apartments/details', 'secretary', 'HH5010001', { record: APARTMENT }],
  ['/apartments/details', 'secretary', 'Add to Apartment', { record: APARTMENT, taps: ['Select Doors'] }],
  ['/apartments/list', 'secretary', 'Lotus Residency'],
  ['/apartments/list', 'secretary', 'No.of Floors', { taps: ['Add'] }],
  ['/drains', 'secretary', 'Market Street (Cement)'],
  ['/drains/adddrains', 'secretary', 'Depth of drain(m)'],
  ['/footpath', 'secretary', 'Market Street (Cement)'],
  ['/footpath', 'secretary', 'Lakshmi Devi', { taps: [TEMPLE] }],
  ['/footpath', 'secretary', 'Upload Start Image', { taps: [TEMPLE, 'Add footpath'] }],
  ['/footpath', 'secretary', 'Water tank', { taps: [TEMPLE, '# 1001'] }],
  ['/footpath', 'secretary', 'Update Start Image', { taps: [TEMPLE, '# 1001', 'Edit'] }],
  ['/footpath', 'secretary', 'Final Long View', { taps: [TEMPLE, '# 1001', 'Raise work request'] }],
  ['/footpath', 'secretary', 'In Progress', { taps: ['Works'] }],
  ['/footpath', 'secretary', 'Upload final images', { taps: ['Works', REPAIR] }],
  ['/footpath', 'secretary', 'Damaged by the rain', { taps: ['Works', REPAIR, 'Timeline'] }],
  ['/footpath/addfootpath', 'secretary', 'Long View Start'],
  ['/forgetpasswrd', '-', 'Send OTP'],
  ['/grievance/Category', 'secretary', 'Garbage Not Collected'],
  ['/grievance/Category', 'secretary', 'REPORT Pothole', { taps: ['Pothole'] }],
  ['/grievance/details', 'secretary', 'This ticket was not found.'],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'సురేష్ బాబు'],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'Inspections', { taps: ['Inspection'] }],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'Thomas Raj', { taps: ['Escalate'] }],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'Work completed', { taps: ['Close Ticket'] }],
  ['/grievance/images', 'secretary', 'Images'],
  ['/grievance/map', 'secretary', 'Old Market'],
  ['/kostelvimrodi', 'commissioner', 'Under Ground Drains'],
  ['/kostelvimrodi/dashboard', 'state', 'Choose a kind of asset first.'],
  ['/kostelvimrodi/dashboard', 'state', 'Devanagar', { record: { rte: 'ugd', txt: 'Under Ground Drains' } }],
  ['/kostelvimrodi/potholesData', 'commissioner', 'Nandipura -> Lake View-3'],
  ['/kostelvimrodi/roadsData', 'state', 'Gravel Roads', { record: { road: 'Municipal' } }],
  ['/kostelvimrodi/medians', 'secretary', 'Market Street (Cement)'],
  ['/kostelvimrodi/medians/addmedians', 'secretary', 'Long View Start'],
  ['/kostelvimrodi/plantation', 'secretary', 'Market Street (Cement)'],
  ['/kostelvimrodi/plantation/addplantation', 'secretary', 'No.of Plants'],
  ['/login', '-', 'Generate OTP'],
  ['/login/updatepassword', 'newcomer', 'UPDATE PASSWORD'],
  ['/map/current-location-fetching', 'secretary', 'Nandipura'],
  ['/map', 'secretary', 'The location is not known'],
  ['/otp?user=1&phonenumber=9000000011', '-', 'OTP Verification'],
  ['/potholes', 'engineer', 'Create'],
  ['/potholes/PotholesDetails', 'engineer', 'Market Street (Cement)', { record: SURVEY }],
  ['/potholes/PotholesDetails', 'engineer', '8. Ring Road', { record: SURVEY, taps: ['Select Road'] }],
  ['/potholes/addpotholes', 'engineer', 'Choose a road from the list.'],
  ['/potholes/addpotholes', 'engineer', 'Length : 0.6m', { record: ROAD }],
  ['/potholes/addpotholes', 'engineer', 'Geo coordinates', { record: ROAD, taps: [POTHOLE] }],
  ['/potholes/addpotholes', 'engineer', 'Save', { record: ROAD, taps: [POTHOLE, 'Edit'] }],
  ['/potholes/addpotholes', 'engineer', 'Short View', { record: ROAD, taps: ['Add Road Repair Work'] }],
  ['/pstn', 'officer', 'Station Road-4'],
  ['/roadgatemapping', 'engineer', 'Total Gates:3'],
  ['/roadgatemapping', 'engineer', 'Remove Gate', { taps: ['4- Lake Road'] }],
  [
    '/roadgatemapping',
    'engineer',
    'Primary',
    { taps: ['4- Lake Road', '1. Gate Name (Assesments mapped): Gate-1 (4)'] },
  ],
  ['/signup', '-', 'Create'],
  ['/streetlights', 'secretary', 'Market Street (Cement)'],
  ['/streetlights', 'secretary', 'Conventional', { taps: [TEMPLE, 'Add street light'] }],
  ['/streetlights/addstreetlights', 'secretary', 'Type of Light'],
  ['/support', '-', 'Enter your support message below'],
  ['/tutorial', '-', 'Skip'],
  ['/ugd', 'secretary', 'Market Street (Cement)'],
  ['/ugd/addugds', 'secretary', 'Diameter of pipe(m)'],
  ['/update', '-', 'Version :2.4', { record: { vrsn_id: '2.4', shw_skp_btn_in: 1 } }],
  ['/userlogin', '-', 'Employee login'],
  ['/userlogin', '-', 'Kanaka Puram', { taps: ['Support'] }],
  ['/userlogin', '-', 'Send OTP', { taps: ['Login with Mobile Number?'] }],
  ['/wastemanagment/selectplant', 'plant', 'Not available yet'],
  ['/wastemanagment/state-home', 'state', 'Not available yet'],
  ['/zelt', 'secretary', 'Select a Cluster'],
  ['/zelt', 'secretary', 'Household ID: HH5010005', { taps: ['Select Cluster: Select', 'Temple Side'] }],
  [
    '/zelt',
    'secretary',
    'ZELT Tag Number',
    { taps: ['Select Cluster: Select', 'Temple Side', 'Household ID: HH5010005'] },
  ],
];

/** What the server may do to a screen instead of answering well. */
const TROUBLES: Record<string, (route: Route) => unknown> = {
  refusals: (route) => route.fulfill({ json: { status: 500, message: 'The server refused this.' } }),
  'a broken connection': (route) => route.abort(),
  'empty data': (route) => route.fulfill({ json: { status: 200, data: [] } }),
};

for (const [address, account, seen, { taps = [], record } = {}] of SCREENS) {
  const name = `${[address, ...taps].join(' → ')} (${account})`;
  test(`${name} shows ${seen}, and stands what the server does`, async ({ page }) => {
    const errors = errorsOf(page);
    const settled = await settling(page);
    if (account !== '-') await signIn(page, account);
    const state = { ...record, record, login: 0 }; // most screens still read the record's fields from here
    if (record) await page.addInitScript((state) => history.replaceState(state, ''), state);

    /** Trouble begins with the last step: what leads there has to be seen. */
    async function open(trouble?: (route: Route) => unknown) {
      const begin = () => trouble && page.route('**/apiv1/**', trouble);
      await page.unrouteAll();
      if (!taps.length) await begin();
      await page.goto(address);
      for (const [i, tap] of taps.entries()) {
        await settled();
        if (i === taps.length - 1) await begin();
        const button = page.getByRole('button', { name: tap, exact: true });
        const target = button.or(page.getByText(tap, { exact: true })).first();
        await target.click();
      }
      await settled();

      expect(new URL(page.url()).pathname).toBe(address.split('?')[0]);
      const waiting = page.locator('app-loading, ion-spinner, [aria-busy=true]').filter({ visible: true });
      await expect(waiting).toHaveCount(0);
      expect(await misfits(page)).toEqual([]);
      expect(errors).toEqual([]);
    }

    await test.step('good replies', async () => {
      await open();
      await expect(page.getByText(seen).filter({ visible: true }).first()).toBeVisible();
      const found = await barriers(page);
      await page.setViewportSize({ width: 320, height: 640 });
      await page.addStyleTag({ content: 'html { font-size: 130% }' });
      await settled();
      found.push(...(await misfits(page)));
      expect(found, 'Faults').toEqual([]);
      await page.setViewportSize({ width: 360, height: 740 });
    });
    for (const [kind, trouble] of Object.entries(TROUBLES)) await test.step(kind, () => open(trouble));
  });
}
