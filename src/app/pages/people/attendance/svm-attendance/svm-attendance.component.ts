import { Component } from '@angular/core';
import { AreaFigures, Wanted } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { SecretaryCounts, SvmGroupRow, SvmStaffRow } from '../attendance.records';

/** A row of the table: a town, a secretariat, or a member of a secretariat's staff. */
type Row = Partial<SvmGroupRow & SvmStaffRow>;

const COLUMNS: AreaColumn<Row>[] = [
  ['Total', 'scrtry_ttl'],
  ['Present', 'scrtry_prsnt'],
  ['%', ({ sct_prsnt_prcnt }) => `${sct_prsnt_prcnt ?? 0}%`],
];

const post = ({ place: { ulb_id, svm_id }, day }: Wanted<Row>) => ({ ulb_id, svm_id, Dt: day });

/** To list a secretariat's staff, the server needs these ids instead of the usual ones. */
const staffPost = ({ own, place, day }: Wanted<Row>) => ({
  ulb_id: own.lorq_ulb_id || place.lorq_ulb_id,
  svm_id: own.svm_qdrn_cd || place.svm_qdrn_cd,
  dstrt_id: own.lorq_dstrct_id || place.lorq_dstrct_id,
  Dt: day,
});

const SECRETARIES: AreaFigures<Row, Row[], SecretaryCounts[]> = {
  heading: 'Attendance of Secretariats',
  day: { ago: 1 },
  restarts: 'refresh',
  asks: (wanted) =>
    wanted.place.svm_id
      ? [
          'wf/svmEmplys',
          { post: staffPost(wanted), as: (data: { emp_dta?: SvmStaffRow[] } | null) => data?.emp_dta ?? [] },
        ]
      : ['wf/svmgrpattdnc', { post: post(wanted) }],
  sums: {
    heading: 'Attendance',
    asks: (wanted) => ['wf/svmattdnc', { post: post(wanted) }],
    figures: (counts) => {
      const { scrtry_ttl, scrtry_prsnt, scrtry_absnt } = counts?.[0] ?? {};
      return [
        { above: 'Secretary attendance', label: 'Total Employees', value: counts && (scrtry_ttl || 0) },
        { label: 'Present', value: counts && (scrtry_prsnt || 0) },
        { label: 'Absent', value: counts && (scrtry_absnt || 0) },
      ];
    },
  },
  level: ({ ulb_id, ulb_nm, svm_id, svm_nm }) => {
    if (svm_id)
      return {
        heading: 'Employee Attendance Details',
        within: svm_nm,
        number: '',
        // Without `parts`, the table would show the names as figures.
        parts: (row) => [row],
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
          within: ulb_nm,
          columns: [['Secretariat', 'svm_nm'], ...COLUMNS],
          into: (row) => row,
        }
      : {
          heading: 'ULB wise Attendance',
          columns: [['ULB', 'ulb_nm'], ...COLUMNS],
          into: ({ svm_id, svm_nm, ...town }) => town,
        };
  },
};

/** Shows the secretaries' attendance on one day, by town and by secretariat. */
@Component({
  selector: 'app-svm-attendance',
  imports: [AreaFiguresComponent],
  template: '<app-area-figures [settings]="secretaries" />',
})
export default class SvmAttendanceComponent {
  protected readonly secretaries = SECRETARIES;
}
