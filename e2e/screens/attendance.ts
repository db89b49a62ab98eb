import type { Screen } from '../screen.ts';

const STAFF_COUNTS = { TOT_SEC_EMP_CNT: 8, TOT_SEC_EMP_IN: 7, TOT_SEC_VV_CNT: 40, TOT_VOL_IN: 36 };
/** The data that the dashboard's card passes to the attendance screen. */
const ATTENDANCE_CARD = {
  handlerData: { counts: STAFF_COUNTS, result: [{ SECRETARIAT_NAME: 'Old Fort-9', ...STAFF_COUNTS }] },
};

export const screens: Screen[] = [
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
  ['/app/tabs/attendance/svmattendance', 'commissioner', 'Lake View-3', { record: ATTENDANCE_CARD }],
  ['/app/tabs/attendance/svmattendance', 'state', 'Ostrav East'],
  ['/app/tabs/attendance/svmattendanceDtls', 'commissioner', 'Station Road-4'],
  ['/app/tabs/attendance/svmattendanceDtls', 'secretary', 'Padma Begum'],
];
