import { Component, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { CategoryTaskCount } from '../places.records';

/** Counts the assigned and unassigned tasks for each kind of place. */
@Component({
  selector: 'app-category-wise-list',
  imports: [UI_COMPONENTS, HomeButtonComponent],
  template: `
    <app-page menu heading="Assignment & Schedule" (entered)="load()">
      <app-home-button end />
      <app-load-state [loadable]="categories">
        <app-area-table
          numberHeading=""
          [columns]="columns"
          [rows]="categories.value()"
          (opened)="screens.open(taskListAddress, $event)"
        />
      </app-load-state>
    </app-page>
  `,
})
export default class CategoryWiseListPage {
  private readonly api = inject(Api);
  protected readonly screens = inject(Screens);

  protected readonly taskListAddress = `${SANITARY_PATH}/Assignment/CategoryWise`;
  protected readonly categories = new Loadable<CategoryTaskCount[]>([]);
  protected readonly columns: AreaColumn<CategoryTaskCount>[] = [
    ['Category', 'fnce_ctgry_nm'],
    ['Assigned', 'assigned'],
    ['Not Assigned', 'unassigned', 'danger'],
  ];

  protected load() {
    return this.api.load(this.categories, 'wf/workflows/total');
  }
}
