import { Component } from '@angular/core';
import { route } from '@app/providers/api-service/route';
import { AreaFigures, AreaTotal, AreaQuery } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { sum } from '@app/ui/sums';
import { AttendanceCountRow, AttendanceGroupRow, WorkerListParams } from '../attendance.records';

const COLUMNS: AreaColumn<AttendanceGroupRow>[] = [
  ['Total', 'tot_emp'],
  ['Attended', 'prsnt_ct'],
  ['%', 'prsnt_per'],
];

const areaIdsOf = ({ area, startArea }: AreaQuery<AttendanceGroupRow>) => ({
  ulb_id: area.ulb_id ?? '',
  svm_id: startArea.svm_id,
});

const addPercent = (label: string, percent?: number) => (percent == null ? label : `${label} (${percent}%)`);

const WORKER_FIGURES: AreaFigures<AttendanceGroupRow, AttendanceGroupRow[], AttendanceCountRow[]> = {
  heading: 'Attendance',
  startArea: (record) => ({ ulb_id: record?.clnts?.[0]?.ulb_id, svm_id: record?.user.lctn?.svm_id }),
  day: {},
  request: (query) => [
    route`kruv/attendnace/svmWise/${query.day}`,
    {
      post: areaIdsOf(query),
      failed: 'Failed to fetch svm wise attendance data. Please contact the administrator.',
    },
  ],
  totals: {
    heading: 'Attendance',
    loadsLast: true,
    request: (query) => [
      'kruv/attendnace/counts',
      {
        post: { curdate: query.day, ...areaIdsOf(query) },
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
      const [workerCounts]: Partial<AttendanceCountRow>[] = counts ?? [{}];
      if (!workerCounts) return [total];
      return [
        total,
        { label: addPercent('Present', workerCounts.prsnt_p), value: workerCounts.prsnt_ct },
        { label: addPercent('Absent', workerCounts.ab_p), value: workerCounts.ab_ct },
        { label: addPercent('Week off', workerCounts.wkf_p), value: workerCounts.wkf_ct },
      ];
    },
  },
  table: ({ ulb_id, ulb_nm }) =>
    ulb_id
      ? {
          heading: 'Sachivalayam wise Attendance',
          parentName: ulb_nm && `ULB : ${ulb_nm}`,
          columns: [['Sachivalayam', 'emp_grp_nm'], ...COLUMNS],
          screenOf: (svmdata, { day }) => [
            '/app/tabs/attendance/attendanceDtls',
            { svmdata, day } satisfies WorkerListParams,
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
  template: '<app-area-figures [settings]="workerFigures" />',
})
export default class AttendanceDtlsComponent {
  protected readonly workerFigures = WORKER_FIGURES;
}
