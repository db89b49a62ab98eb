import type {
  DesignationAttendanceRow,
  SecretariatAttendanceSummary,
  SecretaryAttendanceCounts,
} from '../../src/app/pages/work-dashboard/work-dashboard.records.ts';
import { SANITATION, SECRETARIATS } from '../accounts.ts';
import type { Card, FiguresCall } from '../feature.ts';

const secretariats = ({ n }: FiguresCall): SecretariatAttendanceSummary => ({
  counts: { TOT_SEC_EMP_CNT: n(10), TOT_SEC_EMP_IN: n(8), TOT_SEC_VV_CNT: n(48), TOT_VOL_IN: n(39) },
  result: SECRETARIATS.map(({ svm_nm }, i) => ({
    SECRETARIAT_NAME: svm_nm,
    TOT_SEC_EMP_CNT: 10,
    TOT_SEC_EMP_IN: 9 - i,
    TOT_SEC_VV_CNT: 48,
    TOT_VOL_IN: 40 - i * 3,
  })),
});

const secretaries = ({ n }: FiguresCall): SecretaryAttendanceCounts[] => [
  {
    scrtry_ttl: n(10),
    scrtry_prsnt: n(9),
    scrtry_absnt: n(10) - n(9),
    vlntr_ttl: n(48),
    vlntr_prsnt: n(39),
    vlntr_absnt: n(48) - n(39),
  },
];

const workers = ({ n }: FiguresCall): DesignationAttendanceRow[] => [
  { dsgn_nm: 'Sanitary Worker', tot_emp: n(42), prsnt_ct: n(35), ab_ct: n(3), wkf_ct: n(4) },
  { dsgn_nm: 'డ్రైవర్', tot_emp: n(6), prsnt_ct: n(5), ab_ct: 0, wkf_ct: n(1) },
];

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Attendance',
    name: 'Secretariat Attendance',
    address: 'app/tabs/attendance/svmattendance',
    key: 'svm_attendanec',
    figures: secretariats,
  },
  {
    department: SANITATION,
    group: 'Attendance',
    name: 'Public Health Workers',
    address: 'app/tabs/attendance',
    key: 'ph_attendance',
    figures: workers,
  },
  {
    department: SANITATION,
    group: 'Secretaries',
    name: 'Secretaries',
    address: 'app/tabs/attendance/svmattendanceDtls',
    key: 'svm_attdnc',
    figures: secretaries,
  },
  {
    department: SANITATION,
    group: 'Workers',
    name: 'పారిశుధ్య కార్మికుల హాజరు',
    address: 'app/tabs/attendance',
    key: 'ph_attendance',
    figures: workers,
  },
];
