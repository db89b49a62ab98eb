import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Change, Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId } from '@app/providers/compare';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SentRequest } from '@app/providers/records/sent-request';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { formatWardNames } from '../ward-names';
import { AssignmentParams, Employee, Schedule, TaskAssignments, WorkflowAssignment } from '../places.records';
import { AssignmentRow, findOpenedRow, rowsOfTask, taskKeyOf, assignmentKeyOf } from '../task-rows';
import { TaskCardComponent } from '../task-card/task-card.component';

type Id = WorkflowAssignment['usr_id'];

const TASK_CHANGED_MESSAGE =
  'Not sent: the worker or the schedule of this task has changed. Open it again from the list.';

/** Assigns a task to an employee, with a schedule. */
@Component({
  selector: 'app-assign-page',
  imports: [UI_COMPONENTS, HomeButtonComponent, TaskCardComponent],
  templateUrl: './assign-page.page.html',
  styles: `
    .app-form {
      padding: 0 16px;
    }
  `,
})
export default class AssignPagePage {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  protected readonly listAddress = `${SANITARY_PATH}/Assignment/CategoryWise`;
  private readonly openedAssignment =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/AssignPage'>();
  private readonly latestRow = rememberedChoice<AssignmentRow | undefined>(() => this.openedAssignment());
  private rereadRow?: AssignmentRow | null;
  protected readonly task = computed(() => this.latestRow()?.data);
  protected readonly isAssigned = computed(() => isFlagSet(this.latestRow()?.edit_in));

  protected readonly schde_id = signal<Id>(undefined);
  protected readonly usr_id = signal<Id>(undefined);
  /** How `Records` notices that a colleague has changed the employee or schedule. */
  private readonly sharedAssignment: SharedRecord<AssignmentRow> = {
    seenVersion: this.latestRow,
    reread: (reader, sent) => this.readLatestRow(reader, sent),
    whyReadOnly: ({ isAmbiguous }) => (isAmbiguous ? TASK_CHANGED_MESSAGE : undefined),
    values: ({ data: { schde_id, usr_id }, isAmbiguous }) => (isAmbiguous ? {} : { schde_id, usr_id }),
    describe: (keys, { schde_id, usr_id }) =>
      [
        keys.includes('schde_id') && `Schedule: ${this.scheduleOf(schde_id as Id)?.schde_nm ?? '–'}`,
        keys.includes('usr_id') && `Assigned To: ${this.employeeOf(usr_id as Id)?.name ?? '–'}`,
      ]
        .filter(Boolean)
        .join(', '),
  };
  protected readonly draftForm = new DraftForm(
    () => this.draftNameOf(this.openedAssignment()),
    { schde_id: this.schde_id, usr_id: this.usr_id },
    {
      draftOwner: 'user',
      sharedRecord: () => this.sharedAssignment,
      describe: (keys) => {
        const entered = { schde_id: this.schde_id(), usr_id: this.usr_id() };
        return [this.task()?.wflw_nm, this.sharedAssignment.describe(keys, entered)]
          .filter(Boolean)
          .join(', ');
      },
    },
  );
  protected readonly hasTappedEdit = rememberedChoice(() => false);
  protected readonly isEditing = computed(
    () => !this.isAssigned() || this.hasTappedEdit() || this.draftForm.hasUnsavedChanges(),
  );

  protected readonly formatWardNames = formatWardNames;
  protected readonly detailRows = computed((): LabelRow[] => {
    const { wflw_nm, fnce_ctgry_nm, schde_nm, asgnd_usr } = this.task() ?? {};
    const rows: LabelRow[] = [
      ['Task Name', wflw_nm],
      ['Category', fnce_ctgry_nm],
    ];
    return this.isEditing() ? rows : [...rows, ['Schedule', schde_nm], ['Assigned To', asgnd_usr]];
  });

  protected readonly schedules = new Loadable<Schedule[]>([]);
  protected readonly employees = new Loadable<Employee[]>([]);
  protected readonly schedule = computed(() => this.scheduleOf(this.schde_id()));
  protected readonly employee = computed(() => this.employeeOf(this.usr_id()));

  constructor() {
    effect(() => {
      const { schde_id, usr_id } = this.task() ?? {};
      untracked(() => this.draftForm.fill({ schde_id, usr_id }));
    });
  }

  protected load() {
    if (!this.task()) return;
    this.api.load(this.employees, 'wf/workflows/employes', { post: this.task(), quiet: true });
    this.api.load(this.schedules, 'wf/workflows/schedule', { quiet: true });
  }

  protected async assign() {
    if (!(await this.prepareToSend())) return undefined;
    if (!this.schedule())
      return this.messages.toast('Please select schedule', 3000, { hasDismissButton: true });
    if (!this.employee())
      return this.messages.toast('Please select employee ', 3000, { hasDismissButton: true });
    return this.save();
  }

  protected async update() {
    if (!(await this.prepareToSend())) return undefined;
    if (!this.schedule() && !this.employee())
      return this.messages.toast('Please select schedule or employee to update ', 3000, {
        hasDismissButton: true,
      });
    return this.save();
  }

  protected unassign() {
    return this.change({
      newValues: { usr_id: null },
      action: { heading: 'Alert', question: 'Press confirm to unassign the task', confirmLabel: 'Confirm' },
      request: ({ data }) => ['wf/workflows/unassign/task', { data }],
      done: 'Task unassigned successfully',
    });
  }

  /** Waits for the schedules and employees. Returns false if the form can't be sent. */
  private prepareToSend(): Promise<boolean> {
    const isSelected = (key: string) => this.draftForm.seenRecord.changedKeys().includes(key);
    return this.overlay.ensureLoaded(
      this.draftForm,
      {
        name: 'The schedule',
        list: this.schedules,
        findValue: this.schedule,
        mustBeFound: isSelected('schde_id'),
      },
      {
        name: 'The employee',
        list: this.employees,
        findValue: this.employee,
        mustBeFound: isSelected('usr_id'),
      },
    );
  }

  private save() {
    const isAssigned = this.isAssigned();
    return this.change({
      newValues: { schde_id: this.schde_id(), usr_id: this.usr_id() },
      request: ({ data, edit_in }, { schde_id, usr_id }) => [
        `wf/workflows/${isAssigned || isFlagSet(edit_in) ? 'update' : 'assign'}/employes`,
        {
          data,
          selctdSchdl: this.scheduleOf(schde_id as Id, data),
          selctdEmply: this.employeeOf(usr_id as Id, data),
        },
      ],
      done: isAssigned ? 'Updated Successfully' : 'Task Assigned Successfully',
    });
  }

  private async change(
    options: Pick<Change<AssignmentRow, unknown>, 'newValues' | 'action' | 'request' | 'done'>,
  ) {
    this.rereadRow = undefined;
    const leave = () => this.screens.navigateBack(this.listAddress);
    const changed = await this.records.change({
      ...options,
      sender: this.draftForm,
      record: this.sharedAssignment,
      hasDismissButton: true,
      failed: 'The task could not be changed.',
      onKeepTheirs: leave,
    });
    if (changed) return leave();
    if (this.rereadRow) this.latestRow.set(this.rereadRow);
    return undefined;
  }

  private async readLatestRow(
    reader: FreshReader,
    sent?: SentRequest,
  ): Promise<AssignmentRow | null | undefined> {
    const { kind, isOneOfSeveral } = this.openedAssignment()!;
    const tasks = await reader.get<TaskAssignments>(route`wf/workflows/category/${kind}`);
    if (!tasks) return tasks;
    const shownTask = this.task()!;
    const latestRow = findOpenedRow(
      rowsOfTask(shownTask, tasks),
      shownTask,
      isOneOfSeveral,
      sent?.changedValues,
    );
    if (!latestRow?.isAmbiguous) this.rereadRow = latestRow;
    return latestRow;
  }

  private draftNameOf({ data, isOneOfSeveral }: Partial<AssignmentParams> = {}) {
    return `assign ${data && taskKeyOf(data)}${data && isOneOfSeveral ? ` ${assignmentKeyOf(data)}` : ''}`;
  }

  private scheduleOf(id: Id, { schde_id, schde_nm } = this.task() ?? {}) {
    const row = this.schedules.value().findLast((it) => sameId(it.schde_id, id));
    return row ?? (this.schedules.isRefused() && sameId(schde_id, id) ? { schde_id, schde_nm } : undefined);
  }

  private employeeOf(id: Id, { usr_id, asgnd_usr } = this.task() ?? {}) {
    const row = this.employees.value().findLast((it) => sameId(it.usr_id, id));
    return (
      row ?? (this.employees.isRefused() && sameId(usr_id, id) ? { usr_id, name: asgnd_usr } : undefined)
    );
  }
}
