import { Component, signal } from '@angular/core';
import { Loadable } from '@app/providers/loadable';
import { TicketHistoryComponent } from '@app/town/tickets/ticket-history.component';
import { TicketHistoryGroup } from '@app/town/tickets/tickets.records';
import { IonRatingComponent } from '@app/ui/rating/rating.component';

@Component({
  selector: 'app-ticket-blocks',
  imports: [IonRatingComponent, TicketHistoryComponent],
  template: `
    <h2 class="app-heading">TicketHistory</h2>
    <app-ticket-history [history]="history" />
    <app-ticket-history [history]="emptyHistory" />

    <h2 class="app-heading">Rating</h2>
    <app-rating label="Your rating" resettable [(rate)]="rating" />
    <app-rating label="What others said" readonly [rate]="rating()" />
  `,
})
export class TicketBlocksComponent {
  protected readonly history = new Loadable<TicketHistoryGroup[]>([]);
  protected readonly emptyHistory = new Loadable<TicketHistoryGroup[]>([]);
  protected readonly rating = signal<number | null | undefined>(3);

  constructor() {
    const atchmnts = [
      { ky_nm: 'Comment', cmnt_tx: 'The bill of the tanker' },
      { atcht_url_tx: '/uploads/bill.pdf', fl_type: 'application/pdf' },
    ];
    this.history.setData([{ atchmnts, fst_nm: 'Lakshmi Devi', chng_dt: '12 Jan 2026, 10:00 am' }]);
    this.emptyHistory.setData([]);
  }
}
