import { Component, OnInit, computed, inject, input, output, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { createTicketSearchTexts } from '@app/town/tickets/ticket-texts';
import { TicketDetails } from '../grievances.records';

/** Lists the other tickets of the same citizen. */
@Component({
  selector: 'app-previous-tickets',
  imports: [UI_COMPONENTS],
  template: `
    <app-load-state [loadable]="tickets" [visibleRows]="visibleTickets()" empty="No Tickets">
      @if (tickets.value().length) {
        <app-text-field type="search" label="Search" [(value)]="search" />
      }
      <button
        *appVirtualFor="let ticket of visibleTickets(); track 'tckt_id'; height: 170"
        type="button"
        class="app-row"
        (click)="opened.emit(ticket)"
      >
        <span class="line">
          <strong>{{ ticket.tckt_ctgry_nm ?? '' | translate }}</strong>
          <span>#{{ ticket.tckt_id }}</span>
        </span>
        <span>{{ ticket.tckt_sb_ctgry_nm ?? '' | translate }}</span>
        <span>{{ ticket.ctzn_nm || '–' }} {{ ticket.ctzn_ph && '(' + ticket.ctzn_ph + ')' }}</span>
        <span class="what">{{ ticket.lng_dscn_tx }}</span>
        <span class="line">
          <span>{{ 'Created' | translate }} {{ ticket.tckt_dt }}</span>
          <app-status-badge [name]="ticket.tckt_sts_nm" />
        </span>
      </button>
    </app-load-state>
  `,
  styleUrl: './previous-tickets.component.css',
})
export class PreviousTicketsComponent implements OnInit {
  private readonly api = inject(Api);

  readonly ticket = input.required<TicketDetails>();
  readonly opened = output<TicketDetails>();

  protected readonly tickets = new Loadable<TicketDetails[]>([]);
  protected readonly search = signal('');
  private readonly searchTextsOf = createTicketSearchTexts(this.tickets.value);
  protected readonly visibleTickets = computed(() =>
    searchRows(this.tickets.value(), this.search(), (it) => [
      ...this.searchTextsOf()(it),
      it.tckt_ctgry_nm,
      it.ctzn_nm,
      it.ctzn_ph,
    ]),
  );

  ngOnInit() {
    this.load();
  }

  load() {
    const { ctzn_id, tckt_id } = this.ticket();
    // Without a citizen's id, the server would list the tickets of all citizens.
    if (!Number(ctzn_id)) return this.tickets.setData([]);
    return this.api.load(this.tickets, 'support/grievances/tickets', {
      post: { ctzn_id, tckt_type_id: 2 },
      failed: 'Failed to get previous tickets list. Please try again later.',
      convert: (all: TicketDetails[] | null) => (all ?? []).filter((it) => !sameId(it.tckt_id, tckt_id)),
    });
  }
}
