import { Component, input } from '@angular/core';
import { LabelRow, LabelRowsComponent } from '../label-rows/label-rows.component';
import { PageComponent } from '../page/page.component';
import { Mark, MarkedDay, MarkedDaysComponent } from './marked-days.component';

/** A modal with the marked days of one person or place: `modals.open(MonthPopupComponent, { … })`. */
@Component({
  selector: 'app-month-popup',
  imports: [LabelRowsComponent, MarkedDaysComponent, PageComponent],
  template: `
    <app-page [heading]="heading()">
      <app-label-rows [rows]="rows()" />
      <h2 class="app-heading">{{ title() }}</h2>
      <app-marked-days [days]="days()" [legend]="legend()" />
    </app-page>
  `,
  styles: `
    app-marked-days {
      margin: 0 16px 16px;
    }
  `,
})
export class MonthPopupComponent {
  readonly heading = input('');
  readonly rows = input<readonly LabelRow[]>([]);
  readonly title = input('');
  readonly days = input<readonly MarkedDay[]>([]);
  readonly legend = input<readonly Mark[]>([]);
}
