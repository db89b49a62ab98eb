import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { isSet, sameId } from '@app/providers/api-service/same-id';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { SearchSelectComponent } from '@app/ui/search-select/search-select.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { wardNames } from '../ward-names';
import { Employee, Schedule, WorkflowAssignment } from '../places.records';
import { TaskCardComponent } from '../task-card/task-card.component';

type Id = WorkflowAssignment['usr_id'];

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
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);

  protected readonly list = `${SANITARY}/Assignment/CategoryWise`;
  private readonly opened = opened<'/app/tabs/tickets/Location-Monitoring/sanitary/AssignPage'>();
  protected readonly task = computed(() => this.opened()?.data);
  protected readonly isAssigned = computed(() => isSet(this.opened()?.edit_in));

  protected readonly schde_id = signal<Id>(undefined);
  protected readonly usr_id = signal<Id>(undefined);
  protected readonly entry = new Entry(
    () => {
      const { wflw_nm, fnce_ctgry_nm, ...area } = this.task() ?? {};
      return `assign ${wardNames(area)}/${fnce_ctgry_nm}/${wflw_nm}`;
    },
    { schde_id: this.schde_id, usr_id: this.usr_id },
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
  protected readonly selctdSchdl = computed(() =>
    this.schedules.value().findLast(({ schde_id }) => sameId(schde_id, this.schde_id())),
  );
  protected readonly selctdEmply = computed(() =>
    this.employees.value().findLast(({ usr_id }) => sameId(usr_id, this.usr_id())),
  );

  constructor() {
    effect(() => {
      const { schde_id, usr_id } = this.task() ?? {};
      untracked(() => this.entry.fill({ schde_id, usr_id }));
    });
  }

  ionViewWillEnter() {
    if (!this.task()) return;
    this.ask.load(this.employees, 'wf/workflows/employes', { post: this.task() });
    this.ask.load(this.schedules, 'wf/workflows/schedule');
  }

  protected assign() {
    if (!this.selctdSchdl()) return this.messages.toast('Please select schedule', 3000);
    if (!this.selctdEmply()) return this.messages.toast('Please select employee ', 3000);
    return this.save('wf/workflows/assign/employes', 'Task Assigned Successfully');
  }

  protected update() {
    if (!this.selctdSchdl() && !this.selctdEmply())
      return this.messages.toast('Please select schedule or employee to update ', 3000);
    return this.save('wf/workflows/update/employes', 'Updated Successfully');
  }

  protected async unassign() {
    const sure = await this.messages.confirm('Alert', 'Press confirm to unassign the task', 'Confirm');
    if (sure) await this.send('wf/workflows/unassign/task', {}, 'Task unassigned successfully');
  }

  private save(rte: string, done: string) {
    return this.send(rte, { selctdSchdl: this.selctdSchdl(), selctdEmply: this.selctdEmply() }, done);
  }

  private async send(rte: string, chosen: object, done: string) {
    const failed = 'The task could not be changed.';
    const body = { data: this.task(), ...chosen };
    if (await this.ask.send(rte, body, { from: this.entry, done, failed }))
      await this.screens.navigateBack(this.list);
  }
}
