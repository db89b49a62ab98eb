import { Component } from '@angular/core';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { FromCard } from '@app/town/handed.records';
import { sum } from '@app/ui/sums';
import { SvmWiseAttendance, SvmWiseCounts, SvmWiseRow } from '../attendance.records';
import { levelOf, nameOf, percentOf } from './svm-wise';

const total = (row: SvmWiseCounts) => sum([row.TOT_SEC_EMP_CNT, row.TOT_SEC_VV_CNT]);
const present = (row: SvmWiseCounts) => sum([row.TOT_SEC_EMP_IN, row.TOT_VOL_IN]);

const STAFF: AreaFigures<SvmWiseRow, SvmWiseAttendance> = {
  heading: 'Secretariat Attendance',
  startArea: () => ({}),
  day: {},
  returnsToStartOn: 'another day',
  request: ({ area, day }) => [
    'admin/app/svmattendance/counts',
    {
      post: { districtId: area.LGD_DIST_CODE, date: day },
      convert: (data: SvmWiseAttendance | null) => data ?? {},
      failed: 'Failed to get attendance counts. Please contact the administrator.',
    },
  ],
  passedFigures: (card) => {
    const attendance = (card as FromCard<SvmWiseAttendance> | undefined)?.handlerData;
    return attendance?.result ? attendance : undefined;
  },
  rows: ({ result }) => result ?? [],
  totals: {
    heading: 'Attendance',
    figures: ({ counts } = {}) => [
      { label: 'Total', value: counts && total(counts), isWide: true },
      { label: 'Present', value: counts && present(counts) },
      { label: 'Absent', value: counts && total(counts) - present(counts) },
    ],
  },
  level: (district, { result } = {}) => {
    const level = levelOf(result ?? []);
    const hasLowerLevel = !district.LGD_DIST_CODE && result?.[0]?.LGD_DIST_CODE;
    return {
      heading: `${level} wise Attendance`,
      parentName: district.DISTRICT_NAME,
      columns: [
        [level, nameOf],
        ['Total', total],
        ['Attended', present],
        ['%', (row) => percentOf(present(row), total(row))],
      ],
      areaOf: hasLowerLevel
        ? ({ LGD_DIST_CODE, DISTRICT_NAME }) => ({ LGD_DIST_CODE, DISTRICT_NAME })
        : undefined,
    };
  },
};

/** Shows how many staff and volunteers of the secretariats came on one day. */
@Component({
  selector: 'app-svm-wise-attendance',
  imports: [AreaFiguresComponent],
  template: '<app-area-figures [settings]="staff" />',
})
export default class SvmWiseAttendanceComponent {
  protected readonly staff = STAFF;
}
