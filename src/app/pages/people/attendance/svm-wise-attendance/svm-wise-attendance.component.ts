import { Component } from '@angular/core';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { DashboardCardData } from '@app/town/screen-params.records';
import { sum } from '@app/ui/sums';
import { StaffAttendance, StaffCounts, StaffCountRow } from '../attendance.records';
import { areaLevelOf, areaNameOf, formatPercent } from './staff-areas';

const countStaff = (row: StaffCounts) => sum([row.TOT_SEC_EMP_CNT, row.TOT_SEC_VV_CNT]);
const countPresent = (row: StaffCounts) => sum([row.TOT_SEC_EMP_IN, row.TOT_VOL_IN]);

const STAFF_FIGURES: AreaFigures<StaffCountRow, StaffAttendance> = {
  heading: 'Secretariat Attendance',
  startArea: () => ({}),
  day: {},
  returnsToStartOn: 'another day',
  request: ({ area, day }) => [
    'admin/app/svmattendance/counts',
    {
      post: { districtId: area.LGD_DIST_CODE, date: day },
      convert: (data: StaffAttendance | null) => data ?? {},
      failed: 'Failed to get attendance counts. Please contact the administrator.',
    },
  ],
  figuresFromPreviousScreen: (card) => {
    const attendance = (card as DashboardCardData<StaffAttendance> | undefined)?.handlerData;
    return attendance?.result ? attendance : undefined;
  },
  rows: ({ result }) => result ?? [],
  totals: {
    heading: 'Attendance',
    figures: ({ counts } = {}) => [
      { label: 'Total', value: counts && countStaff(counts), isWide: true },
      { label: 'Present', value: counts && countPresent(counts) },
      { label: 'Absent', value: counts && countStaff(counts) - countPresent(counts) },
    ],
  },
  table: (district, { result } = {}) => {
    const level = areaLevelOf(result ?? []);
    const hasLowerLevel = !district.LGD_DIST_CODE && result?.[0]?.LGD_DIST_CODE;
    return {
      heading: `${level} wise Attendance`,
      parentName: district.DISTRICT_NAME,
      columns: [
        [level, areaNameOf],
        ['Total', countStaff],
        ['Attended', countPresent],
        ['%', (row) => formatPercent(countPresent(row), countStaff(row))],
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
  template: '<app-area-figures [settings]="staffFigures" />',
})
export default class SvmWiseAttendanceComponent {
  protected readonly staffFigures = STAFF_FIGURES;
}
