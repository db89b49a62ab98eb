import { Component, computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Session } from '@app/providers/api-service/session';
import { Loaded } from '@app/providers/loaded';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { DayFiguresComponent } from '@app/ui/day-figures/day-figures.component';
import { localDay } from '@app/ui/days';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { SecretaryCounts, SvmGroupRow, SvmStaffRow } from '../attendance.records';

const STAFF: AreaColumn<SvmStaffRow>[] = [
  ['Employee Name', 'EMP_NAME'],
  ['Employee ID', ({ EMP_ID }) => EMP_ID],
  ['In-Time', ({ IN_TIME }) => IN_TIME],
  ['Out-Time', ({ OUT_TIME }) => OUT_TIME],
];

/** The secretaries of the ward secretariats on one day: by town, by secretariat, or each with their times. */
@Component({
  selector: 'app-svm-attendance',
  imports: [AreaTableComponent, DayFiguresComponent, PageComponent],
  template: `
    <app-page heading="Attendance of Secretariats" back="/app/tabs/tickets" [(search)]="search">
      <app-day-figures
        heading="Secretary attendance"
        [daysAgo]="1"
        [of]="summary"
        [figures]="figures()"
        [(day)]="day"
        (confirmed)="load()"
        (refreshed)="show()"
      />
      @if (place().svm_id) {
        <app-area-table
          last
          heading="Employee Attendance Details"
          number=""
          [within]="within()"
          [columns]="staffColumns"
          [of]="staff"
          [rows]="staff.value()"
          [search]="search()"
          (back)="show()"
        />
      } @else {
        <app-area-table
          [heading]="place().ulb_id ? 'Ward Secretariat wise Attendance' : 'ULB wise Attendance'"
          [within]="within()"
          [columns]="columns()"
          [of]="groups"
          [rows]="groups.value()"
          [search]="search()"
          (opened)="open($event)"
          (back)="show()"
        />
      }
    </app-page>
  `,
})
export class SvmAttendanceComponent {
  private readonly ask = inject(Ask);
  private readonly own: Partial<SvmGroupRow> = inject(Session).workplace() ?? {};

  protected readonly day = signal(localDay(1));
  protected readonly search = signal('');
  /** What is in view: where the user works, or what was opened from there. */
  protected readonly place = signal(this.own);
  protected readonly within = computed(() => {
    const { svm_nm, ulb_nm = '' } = this.place();
    return this.place() === this.own ? '' : svm_nm || ulb_nm;
  });

  protected readonly summary = new Loaded<SecretaryCounts[] | undefined>(undefined);
  protected readonly figures = computed((): Figure[] => {
    const summary = this.summary.value();
    const { scrtry_ttl, scrtry_prsnt, scrtry_absnt } = summary?.[0] ?? {};
    return [
      { label: 'Total Employees', value: summary && (scrtry_ttl || 0) },
      { label: 'Present', value: summary && (scrtry_prsnt || 0) },
      { label: 'Absent', value: summary && (scrtry_absnt || 0) },
    ];
  });

  protected readonly groups = new Loaded<SvmGroupRow[]>([]);
  protected readonly columns = computed((): AreaColumn<SvmGroupRow>[] => [
    this.place().ulb_id ? ['Secretariat', 'svm_nm'] : ['ULB', 'ulb_nm'],
    ['Total', 'scrtry_ttl'],
    ['Present', 'scrtry_prsnt'],
    ['%', ({ sct_prsnt_prcnt }) => `${sct_prsnt_prcnt ?? 0}%`],
  ]);

  protected readonly staff = new Loaded<SvmStaffRow[]>([]);
  protected readonly staffColumns = STAFF;

  constructor() {
    this.load();
  }

  protected open(row: SvmGroupRow) {
    const { svm_id, svm_nm, ...town } = row;
    this.show(this.place().ulb_id ? row : town);
  }

  protected show(place = this.own) {
    this.place.set(place);
    this.search.set('');
    this.load();
  }

  protected load() {
    const { ulb_id, svm_id } = this.place();
    const post = { ulb_id, svm_id, Dt: this.day() };
    this.ask.load(this.summary, 'wf/svmattdnc', { post });
    if (svm_id) this.loadStaff();
    else this.ask.load(this.groups, 'wf/svmgrpattdnc', { post });
    this.groups.again = this.staff.again = () => this.load();
  }

  /** The department that keeps the staff knows each place by an id of its own. */
  private loadStaff() {
    const [own, place] = [this.own, this.place()];
    const post = {
      ulb_id: own.lorq_ulb_id || place.lorq_ulb_id,
      svm_id: own.svm_qdrn_cd || place.svm_qdrn_cd,
      dstrt_id: own.lorq_dstrct_id || place.lorq_dstrct_id,
      Dt: this.day(),
    };
    const as = (data: { emp_dta?: SvmStaffRow[] } | null) => data?.emp_dta ?? [];
    return this.ask.load(this.staff, 'wf/svmEmplys', { post, as });
  }
}
