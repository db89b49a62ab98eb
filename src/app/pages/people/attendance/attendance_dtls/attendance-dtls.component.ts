import { Component, computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Session } from '@app/providers/api-service/session';
import { Loaded } from '@app/providers/loaded';
import { Screens } from '@app/providers/screens';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { DayFiguresComponent } from '@app/ui/day-figures/day-figures.component';
import { localDay } from '@app/ui/days';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { AttendanceCountRow, AttendanceGroupRow, SecretariatDay } from '../attendance.records';
import { sum } from '../sum';

const withShare = (label: string, percent?: number) => (percent == null ? label : `${label} (${percent}%)`);

/** The public health workers of one day by town, or by secretariat of one town. */
@Component({
  selector: 'app-attendance-dtls',
  imports: [AreaTableComponent, DayFiguresComponent, PageComponent],
  template: `
    <app-page heading="Attendance" back="/app/tabs/tickets" [(search)]="search">
      <app-day-figures
        heading="Attendance"
        [of]="counts"
        [figures]="figures()"
        [(day)]="day"
        (confirmed)="load()"
        (refreshed)="load()"
      />
      <app-area-table
        [heading]="ulb().ulb_id ? 'Sachivalayam wise Attendance' : 'ULB wise Attendance'"
        [within]="ulb().ulb_nm ? 'ULB : ' + ulb().ulb_nm : ''"
        [columns]="columns()"
        [of]="rows"
        [rows]="rows.value()"
        [search]="search()"
        (opened)="open($event)"
        (back)="show({})"
      />
    </app-page>
  `,
})
export class AttendanceDtlsComponent {
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  protected readonly day = signal(localDay());
  protected readonly search = signal('');
  /** The town whose secretariats are listed; without one the rows are towns. */
  protected readonly ulb = signal<Pick<AttendanceGroupRow, 'ulb_id' | 'ulb_nm'>>({
    ulb_id: this.session.record()?.clnts?.[0]?.ulb_id,
  });

  protected readonly counts = new Loaded<AttendanceCountRow[] | undefined>(undefined);
  protected readonly figures = computed((): Figure[] => {
    const counts = this.counts.value();
    const total = { label: 'Total', value: counts && sum(...counts.map(({ tot_emp }) => tot_emp)) };
    const [now]: Partial<AttendanceCountRow>[] = counts ?? [{}];
    if (!now) return [total];
    return [
      total,
      { label: withShare('Present', now.prsnt_p), value: now.prsnt_ct },
      { label: withShare('Absent', now.ab_p), value: now.ab_ct },
      { label: withShare('Week off', now.wkf_p), value: now.wkf_ct },
    ];
  });

  protected readonly rows = new Loaded<AttendanceGroupRow[]>([]);
  protected readonly columns = computed((): AreaColumn<AttendanceGroupRow>[] => [
    this.ulb().ulb_id ? ['Sachivalayam', 'emp_grp_nm'] : ['ULB', 'ulb_nm'],
    ['Total', 'tot_emp'],
    ['Attended', 'prsnt_ct'],
    ['%', 'prsnt_per'],
  ]);

  ionViewWillEnter() {
    this.load();
  }

  protected load() {
    const of = { ulb_id: this.ulb().ulb_id ?? '', svm_id: this.session.workplace()?.svm_id };
    this.ask.load(this.rows, route`kruv/attendnace/svmWise/${this.day()}`, {
      post: of,
      failed: 'Failed to fetch svm wise attendance data. Please contact the administrator.',
    });
    this.ask.load(this.counts, 'kruv/attendnace/counts', {
      post: { curdate: this.day(), ...of },
      failed: 'Failed to fetch  attendance data. Please contact the administrator.',
      refused: '',
    });
    this.rows.again = () => this.load();
  }

  protected open(row: AttendanceGroupRow) {
    if (!this.ulb().ulb_id) return this.show(row);
    const record: SecretariatDay = { svmdata: row, day: this.day() };
    return this.screens.open('/app/tabs/attendance/attendanceDtls', record);
  }

  protected show({ ulb_id, ulb_nm }: Partial<AttendanceGroupRow>) {
    this.ulb.set({ ulb_id, ulb_nm });
    this.search.set('');
    this.load();
  }
}
