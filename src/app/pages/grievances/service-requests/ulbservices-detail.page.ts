import { Component, computed, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import star from '@icons/star.svg';
import starOutline from '@icons/star-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { UserData } from '@app/providers/user-data';
import { TicketComposerComponent } from '@app/town/tickets/ticket-composer.component';
import { TicketHistoryComponent } from '@app/town/tickets/ticket-history.component';
import { FeedbackParams, TicketHistoryGroup } from '@app/town/tickets/tickets.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { Payment, Payments, isPaid } from './payments';
import { ServiceTicket } from './service-requests.records';

addIcons({ star, starOutline });

/** Shows one service request with its payment and history. */
@Component({
  selector: 'app-ulbservices-detail',
  imports: [UI_COMPONENTS, TicketComposerComponent, TicketHistoryComponent],
  templateUrl: './ulbservices-detail.page.html',
  styles: `
    section {
      padding: 12px 16px;
      background: var(--app-paper);
    }
    h2,
    p {
      margin: 0 0 8px;
      font-size: 1rem;
      line-height: 1.4;
      overflow-wrap: anywhere;
    }
    h2 {
      font-weight: 700;
    }
    .what {
      font-size: 1.125rem;
    }
  `,
})
export default class UlbServicesDetailPage {
  private readonly api = inject(Api);
  private readonly favorites = inject(UserData);
  private readonly modals = inject(Modals);
  private readonly payments = inject(Payments);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  protected readonly ticket = openedRecord<'/app/tabs/services/details'>();
  protected readonly townName = computed(() => this.session.workplace()?.ulb_nm);
  protected readonly point = computed(() => pointOf(this.ticket() ?? {}));
  protected readonly history = new Loadable<TicketHistoryGroup[]>([]);
  protected readonly payment = signal<Payment | undefined>(undefined);
  protected readonly isPaid = computed(() => isPaid(this.payment()));
  private readonly favoriteKey = computed(() => this.ticket()?.name ?? `${this.ticket()?.tckt_id}`);
  protected readonly isFavorite = linkedSignal(() => this.favorites.hasFavorite(this.favoriteKey()));
  protected readonly visibleSheet = signal<'comment' | 'reopen' | undefined>(undefined);
  protected readonly composer = viewChild(TicketComposerComponent);

  protected async loadHistoryAndPayment() {
    const ticket = this.ticket();
    if (!ticket) return;
    this.load();
    const payment = await this.payments.read(ticket.tckt_id);
    if (ticket === this.ticket()) this.payment.set(payment);
  }

  protected load() {
    const id = this.ticket()?.tckt_id;
    return this.api.load(this.history, route`open/grievances/ticket/${id}/history/grouped`, {
      messageMs: 4000,
    });
  }

  protected toggleFavorite() {
    if (this.isFavorite()) this.favorites.removeFavorite(this.favoriteKey());
    else this.favorites.addFavorite(this.favoriteKey());
    this.isFavorite.update((marked) => !marked);
  }

  protected openPayment({ tcketId: tckt_id }: Payment) {
    return this.screens.open('/app/tabs/services/payment', undefined, { queryParams: { tckt_id } });
  }

  protected giveFeedback(ticket: ServiceTicket) {
    const { tckt_ctgry_id = 0, tckt_ctgry_nm = '' } = ticket;
    const topic: FeedbackParams = { session: ticket, category: { tckt_ctgry_id, tckt_ctgry_nm } };
    return this.screens.open('/app/tabs/feedback/questions', topic);
  }

  protected async showMap(details: ServiceTicket) {
    const map = import('@app/ui/map/map.page').then((m) => m.MapPage);
    await this.modals.open(map, { details });
  }
}
