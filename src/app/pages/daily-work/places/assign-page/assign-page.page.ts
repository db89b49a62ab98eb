import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId, sameValue } from '@app/providers/same';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens/screens';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { Sent } from '@app/providers/forms/sent';
import { SearchSelectComponent } from '@app/ui/search-select/search-select.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { wardNames } from '../ward-names';
import { Employee, Schedule, TaskAssignments, WorkflowAssignment } from '../places.records';
import { TaskCardComponent } from '../task-card/task-card.component';

type Id = WorkflowAssignment['usr_id'];

const UNASSIGN = 'wf/workflows/unassign/task';

const idOf = ({ wflw_id, wflw_nm, fnce_ctgry_nm, ...area }: WorkflowAssignment) =>
  `${wflw_id} ${wardNames(area)}/${fnce_ctgry_nm}/${wflw_nm}`;

/** Whether a task is given as it was sent. */
function isGivenSo(task: WorkflowAssignment, { rte, body }: Sent): boolean {
  if (rte === UNASSIGN) return !task.usr_id;
  const { schde_id = task.schde_id } = body.selctdSchdl ?? {};
  const { usr_id = task.usr_id } = body.selctdEmply ?? {};
  return sameValue(task.schde_id, schde_id) && sameValue(task.usr_id, usr_id);
}

/** Gives a task to an employee, on a schedule. What is assigned already is shown first, then changed. */
@Component({
  selector: 'app-assign-page',
  imports: [
    EmptyStateComponent,
    HomeButtonComponent,
    IonButton,
    IonFooter,
    LoadStateComponent,
    PageComponent,
    SearchSelectComponent,
    TaskCardComponent,
  ],
  templateUrl: './assign-page.page.html',
  styles: `
    .app-form {
      padding: 0 16px;
    }
  `,
})
export class AssignPagePage {
  private readonly ask = inject(Ask);
  private readonly colleagues = inject(Colleagues);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);

  protected readonly list = `${SANITARY}/Assignment/CategoryWise`;
  private readonly opened = opened<'/app/tabs/tickets/Location-Monitoring/sanitary/AssignPage'>();
  protected readonly task = computed(() => this.opened()?.data);
  protected readonly isAssigned = computed(() => isSet(this.opened()?.edit_in));

  protected readonly schde_id = signal<Id>(undefined);
  protected readonly usr_id = signal<Id>(undefined);
  protected readonly entry = new Entry(
    () => `assign ${this.task() && idOf(this.task()!)}`,
    { schde_id: this.schde_id, usr_id: this.usr_id },
    {
      record: () => ({ ...this.task() }),
      look: () => ({
        find: async (sent) => {
          const now = await this.taskNow();
          return now ? isGivenSo(now.task, sent) && { data: undefined } : undefined;
        },
      }),
    },
  );
  protected readonly edit = chosenHere(() => false);
  protected readonly edits = computed(() => !this.isAssigned() || this.edit() || this.entry.unsaved());

  protected readonly wardNames = wardNames;
  protected readonly about = computed((): LabelRow[] => {
    const { wflw_nm, fnce_ctgry_nm, schde_nm, asgnd_usr } = this.task() ?? {};
    const rows: LabelRow[] = [
      ['Task Name', wflw_nm],
      ['Category', fnce_ctgry_nm],
    ];
    return this.edits() ? rows : [...rows, ['Schedule', schde_nm], ['Assigned To', asgnd_usr]];
  });

  protected readonly schedules = new Loaded<Schedule[]>([]);
  protected readonly employees = new Loaded<Employee[]>([]);
  protected readonly schedule = computed(() => this.scheduleOf(this.schde_id()));
  protected readonly employee = computed(() => this.employeeOf(this.usr_id()));

  constructor() {
    effect(() => {
      const { schde_id, usr_id } = this.task() ?? {};
      untracked(() => this.entry.fill({ schde_id, usr_id }));
    });
  }

  protected load() {
    if (!this.task()) return;
    this.ask.load(this.employees, 'wf/workflows/employes', { post: this.task(), quiet: true });
    this.ask.load(this.schedules, 'wf/workflows/schedule', { quiet: true });
  }

  protected assign() {
    if (!this.schedule()) return this.messages.toast('Please select schedule', 3000, { dismiss: true });
    if (!this.employee()) return this.messages.toast('Please select employee ', 3000, { dismiss: true });
    return this.save();
  }

  protected update() {
    if (!this.schedule() && !this.employee())
      return this.messages.toast('Please select schedule or employee to update ', 3000, { dismiss: true });
    return this.save();
  }

  protected async unassign(): Promise<unknown> {
    const sure = await this.messages.confirm('Alert', 'Press confirm to unassign the task', 'Confirm');
    const changed = sure && (await this.changed({ usr_id: null }));
    return changed && this.send(UNASSIGN, { data: changed.task }, 'Task unassigned successfully');
  }

  /** A colleague may have given the task to somebody meanwhile. */
  private async save() {
    const { schde_id, usr_id } = this.task()!;
    const chosen = { schde_id: this.schedule()?.schde_id, usr_id: this.employee()?.usr_id };
    const changed = await this.changed({
      ...(chosen.schde_id && !sameId(chosen.schde_id, schde_id) && { schde_id: chosen.schde_id }),
      ...(chosen.usr_id && !sameId(chosen.usr_id, usr_id) && { usr_id: chosen.usr_id }),
    });
    if (!changed) return;
    const { task: data, isAssigned } = changed;
    const [selctdSchdl, selctdEmply] = [this.scheduleOf(changed.schde_id), this.employeeOf(changed.usr_id)];
    const [rte, done] =
      this.isAssigned() || isAssigned
        ? ['wf/workflows/update/employes', 'Updated Successfully']
        : ['wf/workflows/assign/employes', 'Task Assigned Successfully'];
    await this.send(rte, { data, selctdSchdl, selctdEmply }, done);
  }

  /** Who does the task, and when, once these changes go over it; and the task as it is now. */
  private async changed(entered: { schde_id?: Id; usr_id?: Id }) {
    let now: Awaited<ReturnType<typeof this.taskNow>>;
    const record = await this.colleagues.overNow({
      entered,
      read: async () => (now = await this.taskNow()) && { ...now.task },
      said: (keys, { schde_nm, asgnd_usr }) =>
        [
          keys.includes('schde_id') && `Schedule: ${schde_nm ?? '–'}`,
          keys.includes('usr_id') && `Assigned To: ${asgnd_usr ?? '–'}`,
        ]
          .filter(Boolean)
          .join(', '),
      from: this.entry,
      leave: () => this.screens.navigateBack(this.list),
    });
    return record && { ...now!, schde_id: record['schde_id'] as Id, usr_id: record['usr_id'] as Id };
  }

  /** The task as its list has it by now: null if it is gone, undefined when that can't be read. */
  private async taskNow() {
    const { data, kind } = this.opened()!;
    const tasks = await this.ask.get<TaskAssignments>(route`wf/workflows/category/${kind}`, { quiet: true });
    if (!tasks) return tasks;
    const isIt = (it: WorkflowAssignment) => idOf(it) === idOf(data);
    const assigned = tasks.Assigned?.find(isIt);
    const task = assigned ?? tasks.Unassigned?.find(isIt);
    return task ? { task, isAssigned: !!assigned } : null;
  }

  private scheduleOf(id: Id) {
    return this.schedules.value().findLast(({ schde_id }) => sameId(schde_id, id));
  }

  private employeeOf(id: Id) {
    return this.employees.value().findLast(({ usr_id }) => sameId(usr_id, id));
  }

  private async send(rte: string, body: object, done: string) {
    const failed = 'The task could not be changed.';
    if (await this.ask.send(rte, body, { from: this.entry, done, dismiss: true, failed }))
      await this.screens.navigateBack(this.list);
  }
}
