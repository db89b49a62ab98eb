import { Component } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** Shown for an address without a screen, such as one from the server's menu. */
@Component({
  selector: 'app-not-available',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Not available yet" menu>
      <app-empty-state text="Open the menu to go on." />
    </app-page>
  `,
})
export default class NotAvailablePage {}
