import { Component, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { CategoryCounts, TaskDayCounts, TaskListParams } from '@app/town/screen-params.records';
import { sum } from '@app/ui/sums';

addIcons({ chevronForward });

/** Lists the days with the user's tasks, and counts the completed ones. */
@Component({
  selector: 'app-workflow-list',
  imports: [UI_COMPONENTS, HomeButtonComponent],
  templateUrl: './workflow-list.page.html',
  styleUrl: './workflow-list.page.css',
})
export default class WorkflowListPage {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  private readonly listParams = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/wflw'>();

  protected readonly days = new Loadable<TaskDayCounts[]>([]);
  protected readonly columns: AreaColumn<CategoryCounts>[] = [
    ['Category Name', ({ fnce_ctgry_nm }) => fnce_ctgry_nm || 'NO points created'],
    ['Total points', 'assigned'],
    ['Task completed', 'cmltd_ct'],
    ['Task Pending', ({ assigned, cmltd_ct }) => (assigned || 0) - (cmltd_ct || 0)],
  ];

  protected load() {
    const kind = this.listParams()?.fnce_ctgry_id;
    return this.api.load(this.days, kind ? route`wf/tasks/count/${kind}` : 'wf/tasks/count');
  }

  protected total(counts: CategoryCounts[], key: 'assigned' | 'cmltd_ct') {
    return sum(counts.map((row) => row[key]));
  }

  protected open(data: TaskDayCounts) {
    const { frmtd_dt: date, day_nm: day } = data;
    const tasks: TaskListParams = { fnce_ctgry_id: this.listParams()?.fnce_ctgry_id, date, day, data };
    return this.screens.open(`${SANITARY_PATH}/CategoryWiseRun`, tasks);
  }
}
