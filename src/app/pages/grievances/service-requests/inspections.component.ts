import { Component, signal } from '@angular/core';
import { TicketCardsComponent } from '@app/town/tickets/ticket-cards.component';
import { TicketListComponent } from '@app/town/tickets/ticket-list.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { createServiceTicketBoard } from './service-board';

/** Lists the service requests for the staff who inspect them. */
@Component({
  selector: 'app-inspections',
  imports: [UI_COMPONENTS, TicketCardsComponent, TicketListComponent],
  template: `
    <app-page heading="Inspections" menu [(search)]="search" (entered)="tickets.refresh()">
      <app-ticket-cards counts [ticketBoard]="tickets" />
      <app-ticket-list
        kind="service"
        empty="No inspections found"
        [ticketBoard]="tickets"
        [search]="search()"
      />
    </app-page>
  `,
})
export default class InspectionsComponent {
  protected readonly search = signal('');
  protected readonly tickets = createServiceTicketBoard(
    () => ({ tckt_sb_ctgry_id: '', tckt_ctgry_id: '', dtFrom: '', dtTo: '' }),
    'Failed to fetch tickets in inspections. Please contact the administrator.',
  );
}
