import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { matching } from '@app/ui/matching';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { wardNames } from '../ward-names';
import { AssignmentOf, TaskAssignments, WorkflowAssignment } from '../places.records';
import { rowsOfTask } from '../task-rows';
import { TaskCardComponent } from '../task-card/task-card.component';

const EMPTY = {
  Assigned: 'No assigned tasks for this category',
  Unassigned: 'There are NO tasks that are not assigned in this category',
} as const;

/** Lists the assigned and unassigned tasks at places of one kind. */
@Component({
  selector: 'app-schedule-assignment',
  imports: [BLOCKS, HomeButtonComponent, TaskCardComponent],
  templateUrl: './schedule-assignment.page.html',
})
export default class ScheduleAssignmentPage {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);

  protected readonly list = `${SANITARY}/Assignment/Schedule`;
  protected readonly category =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/Assignment/CategoryWise'>();
  protected readonly tasks = new Loadable<TaskAssignments | null>(null);

  protected readonly search = rememberedChoice(() => '');
  protected readonly view = rememberedChoice<keyof typeof EMPTY>(() => 'Assigned');
  protected readonly views = computed(() => ({
    Assigned: `Assigned ${this.count('Assigned')}`,
    Unassigned: `Not Assigned ${this.count('Unassigned')}`,
  }));
  protected readonly empty = computed(() => EMPTY[this.view()]);
  protected readonly all = computed(() => this.tasks.value()?.[this.view()] ?? []);
  protected readonly shown = computed(() =>
    matching(this.all(), this.search(), (task) => [
      wardNames(task),
      ...this.rowsOf(task).map(([, value]) => value),
    ]),
  );

  protected readonly wardNames = wardNames;
  protected readonly rowsOf = ({
    wflw_nm,
    schde_nm,
    asgnd_usr,
    dsgns_nm,
    crtd_usr,
  }: WorkflowAssignment): LabelRow[] => [
    ['Task Name', wflw_nm],
    ['Schedule', schde_nm],
    ['Assigned To', dsgns_nm && this.view() === 'Assigned' ? `${asgnd_usr ?? ''}(${dsgns_nm})` : asgnd_usr],
    ['Created By', crtd_usr],
  ];

  protected load() {
    const category = this.category();
    if (category) this.api.load(this.tasks, route`wf/workflows/category/${category.fnce_ctgry_id}`);
  }

  protected open(data: WorkflowAssignment) {
    const kind = this.category()!.fnce_ctgry_id;
    const isOneOfSeveral = rowsOfTask(data, this.tasks.value() ?? {}).length > 1;
    const task: AssignmentOf = {
      data,
      edit_in: this.view() === 'Assigned' ? 1 : 0,
      kind,
      isOneOfSeveral,
    };
    return this.screens.open(`${SANITARY}/AssignPage`, task);
  }

  private count(view: keyof typeof EMPTY) {
    const tasks = this.tasks.value();
    return `\u00a0 [\u00a0${tasks ? (tasks[view]?.length ?? 0) : '–'} ]`;
  }
}
