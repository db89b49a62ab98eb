import { Component, signal } from '@angular/core';
import { TicketCardsComponent } from '@app/town/tickets/ticket-cards.component';
import { TicketListComponent } from '@app/town/tickets/ticket-list.component';
import { BLOCKS } from '@app/ui/blocks';
import { createServiceBoard } from './service-board';

/** Lists the service requests for the staff who inspect them. */
@Component({
  selector: 'app-inspections',
  imports: [BLOCKS, TicketCardsComponent, TicketListComponent],
  template: `
    <app-page heading="Inspections" menu [(search)]="search" (entered)="tickets.refresh()">
      <app-ticket-cards counts [board]="tickets" />
      <app-ticket-list kind="service" empty="No inspections found" [board]="tickets" [search]="search()" />
    </app-page>
  `,
})
export default class InspectionsComponent {
  protected readonly search = signal('');
  protected readonly tickets = createServiceBoard(
    () => ({ tckt_sb_ctgry_id: '', tckt_ctgry_id: '', dtFrom: '', dtTo: '' }),
    'Failed to fetch tickets in inspections. Please contact the administrator.',
  );
}
