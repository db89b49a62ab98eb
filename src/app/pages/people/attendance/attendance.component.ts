import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import trash from '@icons/trash.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { isRole } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { shownDay } from '@app/ui/shown-day';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { MonthPopupComponent } from '@app/ui/month/month-popup.component';
import { MonthAttendanceDay, SvmEmployeeRow } from './attendance.records';
import { ATTENDED_MARK, NOT_ATTENDED_MARK, toMarkedDays } from './month-days';
import { Presence, groupByPresence, presenceOf } from './presence';

addIcons({ trash });

const WEEK_OFF_GRANT = {
  rte: 'kruv/attendnace/granrweekoff',
  heading: 'Confirm week off ',
  question: 'Press ok to grant week off for ',
  done: 'Week off approved ',
  failed: 'Failed to fetch grant week off data. Please contact the administrator.',
};

const WEEK_OFF_REMOVAL: typeof WEEK_OFF_GRANT = {
  rte: 'kruv/attendnace/ungranrweekoff',
  heading: 'Confirm week off removal',
  question: 'Press ok to remove week off for ',
  done: 'Week off removed  ',
  failed: 'Failed to fetch ungrant week off data. Please contact the administrator.',
};

/** Lists a secretariat's public health workers on one day, by attendance. */
@Component({
  selector: 'app-attendance',
  imports: [UI_COMPONENTS],
  templateUrl: './attendance.component.html',
  styleUrl: './attendance.component.css',
})
export default class AttendanceComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly session = inject(Session);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  private readonly listParams = openedRecord<'/app/tabs/attendance/attendanceDtls'>();

  protected readonly WEEK_OFF_GRANT = WEEK_OFF_GRANT;
  protected readonly WEEK_OFF_REMOVAL = WEEK_OFF_REMOVAL;

  protected readonly svmdata = computed(() => this.listParams()?.svmdata);
  protected readonly svmCode = computed(() => (this.svmdata() ?? this.currentSecretariat.svm())?.svm_qdrn_cd);
  protected readonly back = isRole('attendanceKeeper', this.session.role())
    ? '/app/tabs/tickets'
    : '/app/tabs/attendance';

  protected readonly day = shownDay({ requestedDay: () => this.listParams()?.day });
  protected readonly staff = new Loadable<SvmEmployeeRow[] | undefined>(undefined, []);
  protected readonly groups = computed(() => groupByPresence(this.staff.value() ?? []));
  protected readonly figures = computed((): Figure[] => {
    const rows = this.staff.value();
    return [
      { label: 'Total Employees', value: rows?.length },
      ...Object.values(this.groups()).map(({ label, count }) => ({ label, value: rows && count })),
    ];
  });

  protected readonly view = signal<Presence>('Attended');
  protected readonly viewLabels = computed(() => {
    const groups = Object.entries(this.groups());
    const isKnown = !!this.staff.value();
    const labels = groups.map(([view, { label, rows }]) => [
      view,
      `${label} \u00a0[${isKnown ? rows.length : '–'}]`,
    ]);
    return Object.fromEntries(labels) as Record<Presence, string>;
  });
  protected readonly search = signal('');
  private readonly outdatedRows = signal<readonly SvmEmployeeRow[]>([]);
  protected readonly visibleRows = computed(() => {
    const rows = this.groups()[this.view()].rows.filter((row) => !this.outdatedRows().includes(row));
    return searchRows(rows, this.search(), (row) => [this.nameOf(row), row.mble_nu, row.DESIGNATION]);
  });

  protected load() {
    return this.api.load(this.staff, this.staffRoute(this.day()), {
      failed: 'Failed to fetch employee details. Please contact the administrator.',
    });
  }

  private staffRoute(day: string) {
    return route`kruv/attendnace/svmEmployeesList/${day}/${this.svmCode()}`;
  }

  protected nameOf({ EMPLOYEE_NAME, EMP_NAME }: SvmEmployeeRow) {
    return EMPLOYEE_NAME || EMP_NAME || '';
  }

  /** Grants or removes a worker's week off on the shown day. */
  protected async changeWeekOff(
    row: SvmEmployeeRow,
    { rte, heading, question, done, failed }: typeof WEEK_OFF_GRANT,
  ) {
    const [date, name] = [this.day(), this.nameOf(row)];
    const saved = await this.records.change({
      sender: row,
      record: {
        seenVersion: () => [row],
        reread: async (reader, sent) => {
          // The list is only needed after a lost reply, to see whether the change has arrived.
          if (!sent) return [row];
          const rows = await reader.list<SvmEmployeeRow>(this.staffRoute(date));
          return rows?.filter(({ emp_id }) => sameId(emp_id, row.emp_id));
        },
        values: (rows) => ({ isOff: rows.some((it) => presenceOf(it) === 'Escalation') }),
        describe: () => '',
      },
      newValues: { isOff: rte === WEEK_OFF_GRANT.rte },
      action: { heading, question: `${question}${name} `, confirmLabel: 'ok', cancelLabel: 'cancel' },
      request: () => [rte, { ...row, date }],
      messageHeading: name,
      done,
      doneMs: 7000,
      hasDismissButton: true,
      failed,
    });
    // Otherwise the rows must stay: if the reply was lost, `Records` knows the change by its row.
    if (!saved) return;
    // Hide the old row: it would offer the same change again until the new list is loaded. The shown list may have been
    // reloaded while the question was open, so `row` may not be in it any more.
    const oldRows = this.staff.value()?.filter(({ emp_id }) => sameId(emp_id, row.emp_id));
    this.outdatedRows.update((rows) => [...rows, ...(oldRows ?? [])]);
    await this.load();
  }

  protected async openMonthAttendance(row: SvmEmployeeRow) {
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
      legend: [ATTENDED_MARK, NOT_ATTENDED_MARK],
      days: toMarkedDays(month ?? []),
    });
  }
}
