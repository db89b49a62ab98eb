import { Component, computed } from '@angular/core';
import { openedRecord } from '@app/providers/screens/screens';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { TaskGroup } from '@app/pages/daily-work/work.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** Shows which figures a waste plant records. Nothing can be entered here. */
@Component({
  selector: 'app-stp-form',
  imports: [UI_COMPONENTS],
  template: `
    <app-page [heading]="heading()" [back]="back">
      <dl>
        @for (figure of figures; track figure[0]) {
          <dt>{{ figure[0] }}</dt>
          <dd>:&nbsp;{{ figure[1] }}</dd>
        }
      </dl>
    </app-page>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 20px 8px;
      margin: 16px;
    }
    dt {
      overflow-wrap: normal;
      text-transform: uppercase;
    }
    dd {
      margin: 0;
    }
  `,
})
export default class StpFormPage {
  private readonly openedRecord = openedRecord<{ fnceCtgryDtls?: TaskGroup[] }>();

  protected readonly back = `${SANITARY_PATH}/category`;
  protected readonly heading = computed(
    () => this.openedRecord()?.fnceCtgryDtls?.[0]?.fnce_ctgry_nm || 'Waste Figures',
  );
  protected readonly figures = [
    ['Date', ''],
    ['Dry Waste', 'TN'],
    ['Wet Waste', 'TN'],
    ['Total Waste', 'TN'],
    ['Processed Waste', 'TN'],
    ['Landfill Waste', 'TN'],
  ] as const;
}
