import { Component } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { CoverageCardComponent } from './coverage-card/coverage-card.component';

@Component({
  selector: 'app-door-to-door-collection',
  imports: [UI_COMPONENTS, CoverageCardComponent],
  template: `
    <app-page heading="Door to Door Collections" back="/app/tabs/tickets">
      <app-coverage-card heading="Door to Door Collection" />
      <p>Households not mapped with ZELT gates yet</p>
    </app-page>
  `,
  styles: `
    p {
      margin: 16px;
      text-align: center;
    }
  `,
})
export default class DoorToDoorCollectionComponent {}
