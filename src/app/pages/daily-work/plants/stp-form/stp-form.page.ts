import { Component, computed } from '@angular/core';
import { opened } from '@app/providers/screens/screens';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { PageComponent } from '@app/ui/page/page.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { TaskGroup } from '@app/pages/daily-work/work.records';

/** Which figures are kept of a plant's waste on a day, and in which unit. */
@Component({
  selector: 'app-stp-form',
  imports: [LabelRowsComponent, PageComponent],
  template: `
    <app-page [heading]="heading()" [back]="back">
      <app-label-rows [rows]="figures" />
    </app-page>
  `,
  styles: `
    app-label-rows {
      text-transform: uppercase;
    }
  `,
})
export class StpFormPage {
  private readonly opened = opened<{ fnceCtgryDtls?: TaskGroup[] }>();

  protected readonly back = `${SANITARY}/category`;
  protected readonly heading = computed(
    () => this.opened()?.fnceCtgryDtls?.[0]?.fnce_ctgry_nm || 'Waste Figures',
  );
  protected readonly figures: LabelRow[] = [
    ['Date', ''],
    ['Dry Waste', 'TN'],
    ['Wet Waste', 'TN'],
    ['Total Waste', 'TN'],
    ['Processed Waste', 'TN'],
    ['Landfill Waste', 'TN'],
  ];
}
