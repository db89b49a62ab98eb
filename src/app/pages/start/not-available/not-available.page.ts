import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** Shown for an address that has no screen, such as one that only the server's menu knows. */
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
