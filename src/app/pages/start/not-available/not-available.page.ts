import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** What an app shows that has led to an address without a screen. The menu leads on. */
@Component({
  selector: 'app-not-available',
  imports: [BLOCKS],
  template: `
    <app-page heading="Not available yet" menu>
      <app-empty-state text="Open the menu to go on." />
    </app-page>
  `,
})
export class NotAvailablePage {}
