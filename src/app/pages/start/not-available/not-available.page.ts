import { Component } from '@angular/core';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { PageComponent } from '@app/ui/page/page.component';

/** What an app shows that has led to an address without a screen. The menu leads on. */
@Component({
  selector: 'app-not-available',
  imports: [EmptyStateComponent, PageComponent],
  template: `
    <app-page heading="Not available yet" menu>
      <app-empty-state text="Open the menu to go on." />
    </app-page>
  `,
})
export class NotAvailablePage {}
