import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Screens } from '@app/providers/screens/screens';
import { TicketCardsComponent } from '@app/town/tickets/ticket-cards.component';
import { TicketFilter } from '@app/town/tickets/ticket-filter';
import { TicketListComponent } from '@app/town/tickets/ticket-list.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { Payment, Payments, isPaid } from './payments';
import { createServiceTicketBoard } from './service-board';

addIcons({ add });

const CATEGORIES_ROUTE = 'open/services/ticket/categories/sub-categories';

/** Lists the service requests. Users can order another service here. */
@Component({
  selector: 'app-ulbservices-lst',
  imports: [UI_COMPONENTS, TicketCardsComponent, TicketListComponent],
  template: `
    <app-page heading="Services" menu [(search)]="search" (entered)="load()">
      <ion-button end aria-label="Filter" (click)="filter.change()">
        <ion-icon slot="icon-only" [name]="filter.icon()" aria-hidden="true" />
      </ion-button>
      <ion-button end aria-label="Create" (click)="presentCreate()">
        <ion-icon slot="icon-only" name="add" aria-hidden="true" />
      </ion-button>
      <app-ticket-cards counts [ticketBoard]="tickets" />
      @if (storedPayments().length) {
        <button type="button" class="app-row" (click)="screens.open('/app/tabs/services/payments')">
          <span class="head">
            <strong>Payments</strong>
            @if (unpaidCount()) {
              <span>{{ unpaidCount() }} not confirmed</span>
            }
          </span>
        </button>
      }
      <app-ticket-list kind="service" empty="No requests found" [ticketBoard]="tickets" [search]="search()" />
    </app-page>
  `,
})
export default class UlbServicesLstPage {
  private readonly modals = inject(Modals);
  private readonly payments = inject(Payments);
  protected readonly screens = inject(Screens);

  protected readonly search = signal('');
  protected readonly filter: TicketFilter = new TicketFilter(
    { heading: 'Filter Services', categories: CATEGORIES_ROUTE, selectsWholeCategories: true },
    () => this.tickets.load(),
  );
  protected readonly tickets = createServiceTicketBoard(
    this.filter.query,
    'Failed to fetch tickets data . Please contact the administrator.',
  );

  protected readonly storedPayments = signal<Payment[]>([]);
  protected readonly unpaidCount = computed(() => this.storedPayments().filter((it) => !isPaid(it)).length);

  protected async load() {
    this.tickets.refresh();
    this.storedPayments.set(await this.payments.readAll());
  }

  protected async presentCreate() {
    const form = import('./create-ulbservices.page').then((m) => m.CreateUlbServicesPage);
    const ticketToPay: { tckt_id: number } | undefined = await this.modals.open(form);
    this.tickets.refresh();
    if (ticketToPay)
      await this.screens.open('/app/tabs/services/payment', undefined, { queryParams: ticketToPay });
  }
}
