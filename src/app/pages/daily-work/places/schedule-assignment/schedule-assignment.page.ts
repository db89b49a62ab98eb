import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { searchRows } from '@app/ui/search-rows';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { formatWardNames } from '../ward-names';
import { AssignmentParams, TaskAssignments, WorkflowAssignment } from '../places.records';
import { rowsOfTask } from '../task-rows';
import { TaskCardComponent } from '../task-card/task-card.component';

const EMPTY_TEXTS = {
  Assigned: 'No assigned tasks for this category',
  Unassigned: 'There are NO tasks that are not assigned in this category',
} as const;

/** Lists the assigned and unassigned tasks at places of one kind. */
@Component({
  selector: 'app-schedule-assignment',
  imports: [UI_COMPONENTS, HomeButtonComponent, TaskCardComponent],
  templateUrl: './schedule-assignment.page.html',
})
export default class ScheduleAssignmentPage {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);

  protected readonly listAddress = `${SANITARY_PATH}/Assignment/Schedule`;
  protected readonly category =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/Assignment/CategoryWise'>();
  protected readonly tasks = new Loadable<TaskAssignments | null>(null);

  protected readonly search = rememberedChoice(() => '');
  protected readonly view = rememberedChoice<keyof typeof EMPTY_TEXTS>(() => 'Assigned');
  protected readonly viewLabels = computed(() => ({
    Assigned: `Assigned ${this.formatTaskCount('Assigned')}`,
    Unassigned: `Not Assigned ${this.formatTaskCount('Unassigned')}`,
  }));
  protected readonly emptyText = computed(() => EMPTY_TEXTS[this.view()]);
  protected readonly tasksInView = computed(() => this.tasks.value()?.[this.view()] ?? []);
  protected readonly visibleTasks = computed(() =>
    searchRows(this.tasksInView(), this.search(), (task) => [
      formatWardNames(task),
      ...this.detailRowsOf(task).map(([, value]) => value),
    ]),
  );

  protected readonly formatWardNames = formatWardNames;
  protected readonly detailRowsOf = ({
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
    const task: AssignmentParams = {
      data,
      edit_in: this.view() === 'Assigned' ? 1 : 0,
      kind,
      isOneOfSeveral,
    };
    return this.screens.open(`${SANITARY_PATH}/AssignPage`, task);
  }

  private formatTaskCount(view: keyof typeof EMPTY_TEXTS) {
    const tasks = this.tasks.value();
    return `\u00a0 [\u00a0${tasks ? (tasks[view]?.length ?? 0) : '–'} ]`;
  }
}
