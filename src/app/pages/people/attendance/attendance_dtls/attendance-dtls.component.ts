import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { AreaFigures, AreaTotal, AreaQuery } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { sum } from '@app/ui/sums';
import { AttendanceCountRow, AttendanceGroupRow, SecretariatDay } from '../attendance.records';

const COLUMNS: AreaColumn<AttendanceGroupRow>[] = [
  ['Total', 'tot_emp'],
  ['Attended', 'prsnt_ct'],
  ['%', 'prsnt_per'],
];

const areaIds = ({ area, startArea }: AreaQuery<AttendanceGroupRow>) => ({
  ulb_id: area.ulb_id ?? '',
  svm_id: startArea.svm_id,
});

const withShare = (label: string, percent?: number) => (percent == null ? label : `${label} (${percent}%)`);

const WORKERS: AreaFigures<AttendanceGroupRow, AttendanceGroupRow[], AttendanceCountRow[]> = {
  heading: 'Attendance',
  startArea: (record) => ({ ulb_id: record?.clnts?.[0]?.ulb_id, svm_id: record?.user.lctn?.svm_id }),
  day: {},
  request: (wanted) => [
    route`kruv/attendnace/svmWise/${wanted.day}`,
    {
      post: areaIds(wanted),
      failed: 'Failed to fetch svm wise attendance data. Please contact the administrator.',
    },
  ],
  totals: {
    heading: 'Attendance',
    loadsLast: true,
    request: (wanted) => [
      'kruv/attendnace/counts',
      {
        post: { curdate: wanted.day, ...areaIds(wanted) },
        failed: 'Failed to fetch  attendance data. Please contact the administrator.',
        quiet: true,
      },
    ],
    figures: (counts) => {
      const total: AreaTotal<AttendanceGroupRow> = {
        label: 'Total',
        isWide: true,
        value: counts && sum(counts.map(({ tot_emp }) => tot_emp)),
      };
      const [now]: Partial<AttendanceCountRow>[] = counts ?? [{}];
      if (!now) return [total];
      return [
        total,
        { label: withShare('Present', now.prsnt_p), value: now.prsnt_ct },
        { label: withShare('Absent', now.ab_p), value: now.ab_ct },
        { label: withShare('Week off', now.wkf_p), value: now.wkf_ct },
      ];
    },
  },
  level: ({ ulb_id, ulb_nm }) =>
    ulb_id
      ? {
          heading: 'Sachivalayam wise Attendance',
          parentName: ulb_nm && `ULB : ${ulb_nm}`,
          columns: [['Sachivalayam', 'emp_grp_nm'], ...COLUMNS],
          screenOf: (svmdata, { day }) => [
            '/app/tabs/attendance/attendanceDtls',
            { svmdata, day } satisfies SecretariatDay,
          ],
        }
      : {
          heading: 'ULB wise Attendance',
          columns: [['ULB', 'ulb_nm'], ...COLUMNS],
          areaOf: ({ ulb_id, ulb_nm }) => ({ ulb_id, ulb_nm }),
        },
};

/** Shows how many public health workers came on one day, by town and by secretariat. */
@Component({
  selector: 'app-attendance-dtls',
  imports: [AreaFiguresComponent],
  template: '<app-area-figures [settings]="workers" />',
})
export default class AttendanceDtlsComponent {
  protected readonly workers = WORKERS;
}
