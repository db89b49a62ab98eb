import { Component, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { Screens } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { CategoryTaskCount } from '../places.records';

/** Counts the assigned and unassigned tasks for each kind of place. */
@Component({
  selector: 'app-category-wise-list',
  imports: [BLOCKS, HomeButtonComponent],
  template: `
    <app-page menu heading="Assignment & Schedule" (entered)="load()">
      <app-home-button end />
      <app-load-state [loaded]="categories">
        <app-area-table
          number=""
          [columns]="columns"
          [rows]="categories.value()"
          (opened)="screens.open(tasks, $event)"
        />
      </app-load-state>
    </app-page>
  `,
})
export class CategoryWiseListPage {
  private readonly ask = inject(Ask);
  protected readonly screens = inject(Screens);

  protected readonly tasks = `${SANITARY}/Assignment/CategoryWise`;
  protected readonly categories = new Loaded<CategoryTaskCount[]>([]);
  protected readonly columns: AreaColumn<CategoryTaskCount>[] = [
    ['Category', 'fnce_ctgry_nm'],
    ['Assigned', 'assigned'],
    ['Not Assigned', 'unassigned', 'danger'],
  ];

  protected load() {
    return this.ask.load(this.categories, 'wf/workflows/total');
  }
}
