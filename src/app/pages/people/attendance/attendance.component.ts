import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import trash from '@icons/trash.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { isRole } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { shownDay } from '@app/ui/shown-day';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { MonthPopupComponent } from '@app/ui/month/month-popup.component';
import { MonthAttendanceDay, SvmEmployeeRow } from './attendance.records';
import { ATTENDED, NOT_ATTENDED, monthDays } from './month-days';
import { Presence, byPresence, presenceOf } from './presence';

addIcons({ trash });

const GRANT = {
  rte: 'kruv/attendnace/granrweekoff',
  header: 'Confirm week off ',
  question: 'Press ok to grant week off for ',
  done: 'Week off approved ',
  failed: 'Failed to fetch grant week off data. Please contact the administrator.',
};

const REMOVE: typeof GRANT = {
  rte: 'kruv/attendnace/ungranrweekoff',
  header: 'Confirm week off removal',
  question: 'Press ok to remove week off for ',
  done: 'Week off removed  ',
  failed: 'Failed to fetch ungrant week off data. Please contact the administrator.',
};

/** Lists a secretariat's public health workers on one day, by attendance. */
@Component({
  selector: 'app-attendance',
  imports: [BLOCKS],
  templateUrl: './attendance.component.html',
  styleUrl: './attendance.component.css',
})
export default class AttendanceComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly session = inject(Session);
  private readonly svm = inject(CurrentSecretariat);
  private readonly given = openedRecord<'/app/tabs/attendance/attendanceDtls'>();

  protected readonly GRANT = GRANT;
  protected readonly REMOVE = REMOVE;

  protected readonly svmdata = computed(() => this.given()?.svmdata);
  protected readonly code = computed(() => (this.svmdata() ?? this.svm.svm())?.svm_qdrn_cd);
  protected readonly back = isRole('attendanceKeeper', this.session.role())
    ? '/app/tabs/tickets'
    : '/app/tabs/attendance';

  protected readonly day = shownDay({ openedFor: () => this.given()?.day });
  protected readonly staff = new Loadable<SvmEmployeeRow[] | undefined>(undefined, []);
  protected readonly groups = computed(() => byPresence(this.staff.value() ?? []));
  protected readonly figures = computed((): Figure[] => {
    const rows = this.staff.value();
    return [
      { label: 'Total Employees', value: rows?.length },
      ...Object.values(this.groups()).map(({ label, count }) => ({ label, value: rows && count })),
    ];
  });

  protected readonly view = signal<Presence>('Attended');
  protected readonly views = computed(() => {
    const groups = Object.entries(this.groups());
    const isKnown = !!this.staff.value();
    const views = groups.map(([view, { label, rows }]) => [
      view,
      `${label} \u00a0[${isKnown ? rows.length : '–'}]`,
    ]);
    return Object.fromEntries(views) as Record<Presence, string>;
  });
  protected readonly search = signal('');
  private readonly changed = signal<readonly SvmEmployeeRow[]>([]);
  protected readonly shown = computed(() => {
    const rows = this.groups()[this.view()].rows.filter((row) => !this.changed().includes(row));
    return matching(rows, this.search(), (row) => [this.nameOf(row), row.mble_nu, row.DESIGNATION]);
  });

  protected load() {
    return this.api.load(this.staff, this.staffRoute(this.day()), {
      failed: 'Failed to fetch employee details. Please contact the administrator.',
    });
  }

  private staffRoute(day: string) {
    return route`kruv/attendnace/svmEmployeesList/${day}/${this.code()}`;
  }

  protected nameOf({ EMPLOYEE_NAME, EMP_NAME }: SvmEmployeeRow) {
    return EMPLOYEE_NAME || EMP_NAME || '';
  }

  /** Grants or removes a worker's week off on the shown day. */
  protected async change(row: SvmEmployeeRow, { rte, header, question, done, failed }: typeof GRANT) {
    const [date, name] = [this.day(), this.nameOf(row)];
    const saved = await this.records.change({
      sender: row,
      record: {
        seenVersion: () => [row],
        read: async (reader, sent) => {
          // The list is only needed after a lost reply, to see whether the change has arrived.
          if (!sent) return [row];
          const rows = await reader.list<SvmEmployeeRow>(this.staffRoute(date));
          return rows?.filter(({ emp_id }) => sameId(emp_id, row.emp_id));
        },
        values: (rows) => ({ isOff: rows.some((it) => presenceOf(it) === 'Escalation') }),
        describe: () => '',
      },
      newValues: { isOff: rte === GRANT.rte },
      action: { header, question: `${question}${name} `, confirmLabel: 'ok', cancelLabel: 'cancel' },
      request: () => [rte, { ...row, date }],
      name,
      done,
      doneMs: 7000,
      dismiss: true,
      failed,
    });
    // Otherwise the rows must stay: if the reply was lost, `Records` knows the change by its row.
    if (!saved) return;
    // Hide the old row: it would offer the same change again until the new list is loaded. The shown list may have been
    // reloaded while the question was open, so `row` may not be in it any more.
    const old = this.staff.value()?.filter(({ emp_id }) => sameId(emp_id, row.emp_id));
    this.changed.update((rows) => [...rows, ...(old ?? [])]);
    await this.load();
  }

  protected async openMonth(row: SvmEmployeeRow) {
    const month = await this.api.list<MonthAttendanceDay>(
      route`kruv/attendnace/phWorkerMonthAttendance/${row.emp_id}`,
      { overlay: true, failed: 'Failed to fetch attendance data. Please contact the administrator.' },
    );
    if (month === undefined) return;
    await this.modals.open(MonthPopupComponent, {
      heading: 'Attendance ',
      rows: [
        ['Employ Name', this.nameOf(row)],
        ['Mobile number', row.mble_nu || 'NA'],
        ['Designation', row.DESIGNATION],
      ],
      title: 'Attendance overall Month',
      legend: [ATTENDED, NOT_ATTENDED],
      days: monthDays(month ?? []),
    });
  }
}
