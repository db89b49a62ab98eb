import { Component, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { PlaceCategory } from '@app/town/screen-params.records';

/** Counts the places of work by kind. */
@Component({
  selector: 'app-ulb-dashbord',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="Geo coded locations" (entered)="load()">
      <app-load-state [loadable]="categories">
        <app-area-table
          numberHeading=""
          [columns]="columns"
          [rows]="categories.value()"
          (opened)="screens.open(placeListAddress, $event)"
        />
      </app-load-state>
    </app-page>
  `,
})
export default class UlbDashbordPage {
  private readonly api = inject(Api);
  protected readonly screens = inject(Screens);

  protected readonly placeListAddress = `${SANITARY_PATH}/CategoryDetails`;
  protected readonly categories = new Loadable<PlaceCategory[]>([]);
  protected readonly columns: AreaColumn<PlaceCategory>[] = [
    ['Category', ({ fnce_ctgry_nm }) => fnce_ctgry_nm?.toUpperCase()],
    ['Locations', 'count'],
  ];

  protected load() {
    return this.api.load(this.categories, 'wf/fncs/ctgry');
  }
}
