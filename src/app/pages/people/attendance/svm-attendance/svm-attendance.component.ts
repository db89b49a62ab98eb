import { Component } from '@angular/core';
import { AreaFigures, AreaQuery } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { SecretaryCounts, SecretaryAttendanceRow, SvmStaffRow } from '../attendance.records';

/** A row of the table: a town, a secretariat, or a member of a secretariat's staff. */
type Row = Partial<SecretaryAttendanceRow & SvmStaffRow>;

const COLUMNS: AreaColumn<Row>[] = [
  ['Total', 'scrtry_ttl'],
  ['Present', 'scrtry_prsnt'],
  ['%', ({ sct_prsnt_prcnt }) => `${sct_prsnt_prcnt ?? 0}%`],
];

const createAreaRequestBody = ({ area: { ulb_id, svm_id }, day }: AreaQuery<Row>) => ({
  ulb_id,
  svm_id,
  Dt: day,
});

/** To list a secretariat's staff, the server needs these ids instead of the usual ones. */
const createStaffRequestBody = ({ startArea, area, day }: AreaQuery<Row>) => ({
  ulb_id: startArea.lorq_ulb_id || area.lorq_ulb_id,
  svm_id: startArea.svm_qdrn_cd || area.svm_qdrn_cd,
  dstrt_id: startArea.lorq_dstrct_id || area.lorq_dstrct_id,
  Dt: day,
});

const SECRETARY_FIGURES: AreaFigures<Row, Row[], SecretaryCounts[]> = {
  heading: 'Attendance of Secretariats',
  day: { daysAgo: 1 },
  returnsToStartOn: 'refresh',
  request: (query) =>
    query.area.svm_id
      ? [
          'wf/svmEmplys',
          {
            post: createStaffRequestBody(query),
            convert: (data: { emp_dta?: SvmStaffRow[] } | null) => data?.emp_dta ?? [],
          },
        ]
      : ['wf/svmgrpattdnc', { post: createAreaRequestBody(query) }],
  totals: {
    heading: 'Attendance',
    request: (query) => ['wf/svmattdnc', { post: createAreaRequestBody(query) }],
    figures: (counts) => {
      const { scrtry_ttl, scrtry_prsnt, scrtry_absnt } = counts?.[0] ?? {};
      return [
        {
          groupHeading: 'Secretary attendance',
          label: 'Total Employees',
          value: counts && (scrtry_ttl || 0),
        },
        { label: 'Present', value: counts && (scrtry_prsnt || 0) },
        { label: 'Absent', value: counts && (scrtry_absnt || 0) },
      ];
    },
  },
  table: ({ ulb_id, ulb_nm, svm_id, svm_nm }) => {
    if (svm_id)
      return {
        heading: 'Employee Attendance Details',
        parentName: svm_nm,
        numberHeading: '',
        // Without `splitRow`, the table would show the names as figures.
        splitRow: (row) => [row],
        columns: [
          ['Employee ID', ({ EMP_ID }) => EMP_ID],
          ['Employee Name', ({ EMP_NAME }) => EMP_NAME],
          ['In-Time', ({ IN_TIME }) => IN_TIME],
          ['Out-Time', ({ OUT_TIME }) => OUT_TIME],
        ],
      };
    return ulb_id
      ? {
          heading: 'Ward Secretariat wise Attendance',
          parentName: ulb_nm,
          columns: [['Secretariat', 'svm_nm'], ...COLUMNS],
          areaOf: (row) => row,
        }
      : {
          heading: 'ULB wise Attendance',
          columns: [['ULB', 'ulb_nm'], ...COLUMNS],
          areaOf: ({ svm_id, svm_nm, ...town }) => town,
        };
  },
};

/** Shows the secretaries' attendance on one day, by town and by secretariat. */
@Component({
  selector: 'app-svm-attendance',
  imports: [AreaFiguresComponent],
  template: '<app-area-figures [settings]="secretaryFigures" />',
})
export default class SvmAttendanceComponent {
  protected readonly secretaryFigures = SECRETARY_FIGURES;
}
