import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { opened } from '@app/providers/screens';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { DayFiguresComponent } from '@app/ui/day-figures/day-figures.component';
import { localDay } from '@app/ui/days';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { SvmWiseAttendance, SvmWiseCounts, SvmWiseRow } from '../attendance.records';
import { sum } from '../sum';
import { levelOf, nameOf, percentOf } from './svm-wise';

const total = (of: SvmWiseCounts) => sum(of.TOT_SEC_EMP_CNT, of.TOT_SEC_VV_CNT);
const present = (of: SvmWiseCounts) => sum(of.TOT_SEC_EMP_IN, of.TOT_VOL_IN);

/** Staff and volunteers of the secretariats on one day. It begins with the figures of the dashboard's card. */
@Component({
  selector: 'app-svm-wise-attendance',
  imports: [AreaTableComponent, DayFiguresComponent, PageComponent],
  template: `
    <app-page heading="Secretariat Attendance" back="/app/tabs/tickets" [(search)]="search">
      <app-day-figures
        heading="Attendance"
        [of]="attendance"
        [figures]="figures()"
        [(day)]="day"
        (confirmed)="show()"
        (refreshed)="load()"
      />
      <app-area-table
        [heading]="level() + ' wise Attendance'"
        [within]="district()?.DISTRICT_NAME ?? ''"
        [columns]="columns()"
        [of]="attendance"
        [rows]="rows()"
        [search]="search()"
        [last]="!!district() || !rows()[0]?.LGD_DIST_CODE"
        (opened)="show($event)"
        (back)="show()"
      />
    </app-page>
  `,
})
export class SvmWiseAttendanceComponent {
  private readonly ask = inject(Ask);
  private readonly option = opened<{ handlerData?: SvmWiseAttendance }>();

  protected readonly day = signal(localDay());
  protected readonly search = signal('');
  /** The district whose towns are listed. */
  protected readonly district = signal<SvmWiseRow | undefined>(undefined);

  protected readonly attendance = new Loaded<SvmWiseAttendance | undefined>(undefined);
  protected readonly rows = computed(() => this.attendance.value()?.result ?? []);
  protected readonly level = computed(() => levelOf(this.rows()));
  protected readonly columns = computed((): AreaColumn<SvmWiseRow>[] => [
    [this.level(), nameOf],
    ['Total', total],
    ['Attended', present],
    ['%', (row) => percentOf(present(row), total(row))],
  ]);
  protected readonly figures = computed((): Figure[] => {
    const counts = this.attendance.value()?.counts;
    return [
      { label: 'Total', value: counts && total(counts) },
      { label: 'Present', value: counts && present(counts) },
      { label: 'Absent', value: counts && total(counts) - present(counts) },
    ];
  });

  constructor() {
    effect(() => {
      const card = this.option()?.handlerData;
      untracked(() => (card?.result ? this.attendance.take(card) : this.show()));
    });
  }

  /** The towns of a district, or the places that the user starts with. */
  protected show(district?: SvmWiseRow) {
    this.district.set(district);
    this.search.set('');
    this.load();
  }

  protected load() {
    return this.ask.load(this.attendance, 'admin/app/svmattendance/counts', {
      post: { districtId: this.district()?.LGD_DIST_CODE, date: this.day() },
      failed: 'Failed to get attendance counts. Please contact the administrator.',
    });
  }
}
