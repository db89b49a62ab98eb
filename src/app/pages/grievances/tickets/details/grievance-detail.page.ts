import { Component, OnChanges, computed, inject, input, signal, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import { TicketComposerComponent } from '@app/town/tickets/ticket-composer.component';
import { TicketHistoryComponent } from '@app/town/tickets/ticket-history.component';
import { createSharedTicket } from '@app/town/tickets/shared-ticket';
import { TicketHistoryGroup } from '@app/town/tickets/tickets.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { TicketDetails, normalizeTickets } from '../grievances.records';
import { ConstructionDetailsComponent } from './construction-details.component';
import { FeedbackCardComponent } from './feedback-card.component';
import { PreviousTicketsComponent } from './previous-tickets.component';
import { TicketSummaryComponent } from './ticket-summary.component';
import { isResponsible, findNextStep } from './ticket-rules';

/** Shows one ticket, its history, and buttons for the next steps. */
@Component({
  selector: 'app-grievance-detail',
  imports: [
    UI_COMPONENTS,
    ConstructionDetailsComponent,
    FeedbackCardComponent,
    PreviousTicketsComponent,
    TicketComposerComponent,
    TicketHistoryComponent,
    TicketSummaryComponent,
  ],
  templateUrl: './grievance-detail.page.html',
  styleUrl: './grievance-detail.page.css',
})
export default class GrievanceDetailPage implements OnChanges {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  /** Parameter in the address: the ticket's number. */
  readonly tckt_id = input<string>();

  protected readonly view = signal<'details' | 'previous'>('details');
  /** What the bottom sheet asks for: a comment, or a reason to reopen. Undefined: closed. */
  protected readonly visibleSheet = signal<'comment' | 'reopen' | undefined>(undefined);

  protected readonly tickets = new Loadable<TicketDetails[]>([]);
  protected readonly ticket = computed(() => this.tickets.value().at(0));
  protected readonly isOpen = computed(() => sameId(this.ticket()?.clse_in, 0));
  protected readonly isAboutConstruction = computed(() => isFlagSet(this.ticket()?.hndlr_in));
  protected readonly isResponsible = computed(() => isResponsible(this.ticket(), this.session.user()));
  protected readonly nextStep = computed(() => findNextStep(this.ticket(), this.session.user()));

  protected readonly history = new Loadable<TicketHistoryGroup[]>([]);
  protected readonly sharedTicket = createSharedTicket(
    () => this.tckt_id()!,
    () => {
      const [ticket, { state, value }] = [this.ticket(), this.history];
      return ticket && { ticket, history: state() === 'ready' ? value() : undefined };
    },
  );
  protected readonly composer = viewChild(TicketComposerComponent);
  protected readonly previousTickets = viewChild(PreviousTicketsComponent);
  /**
   * Whether the input bar for comments is shown. Closed tickets show it only if there is an unsent comment. If the
   * ticket can be reopened, the form "Reopen" shows that comment instead.
   */
  protected readonly showsCommentBar = computed(
    () => this.isOpen() || (this.nextStep() !== 'reopen' && !!this.composer()?.draftForm.hasUnsavedChanges()),
  );
  private wasShownBefore = false;

  ngOnChanges() {
    this.wasShownBefore = false;
    this.view.set('details');
    this.tickets.clear();
    this.history.clear();
    const id = this.tckt_id();
    if (!id) return this.tickets.setData([]);
    this.loadTicket();
    this.api.get(route`open/grievances/ticket/update/time/${id}`);
    this.loadHistory();
  }

  /** When the user comes back, reloads the ticket: another screen may have changed it. */
  protected reloadAfterReturn() {
    if (this.wasShownBefore) {
      this.load();
      this.previousTickets()?.load();
    }
    this.wasShownBefore = true;
  }

  /** Reloads the ticket and its history. `changes`: to show at once. */
  protected load(changes: Partial<TicketDetails> = {}) {
    if (Object.keys(changes).length)
      this.tickets.value.update((all) => all.map((it) => ({ ...it, ...changes })));
    this.loadTicket();
    this.loadHistory();
  }

  protected loadTicket() {
    const rte = route`support/ticket/details/${this.tckt_id()}`;
    this.api.load(this.tickets, rte, { quiet: true, convert: normalizeTickets });
  }

  protected loadHistory() {
    const rte = route`open/grievances/ticket/${this.tckt_id()}/history/grouped`;
    this.api.load(this.history, rte, { messageMs: 4000 });
  }

  /**
   * Opens another ticket on a second screen, because this one may contain an unsent comment. That needs a
   * matrix parameter: with a query parameter, the same screen would be reused.
   */
  protected openTicket({ tckt_id }: TicketDetails) {
    return this.screens.navigateForward(['grievance/details', { tckt_id }]);
  }

  protected async showMap(details: TicketDetails) {
    const map = import('@app/ui/map/map.page').then((m) => m.MapPage);
    await this.modals.open(map, { details });
    this.load();
  }

  protected async close(details: TicketDetails) {
    const form = import('../edit-grievance/edit-grievance.component').then((m) => m.EditGrievanceComponent);
    const closed: { close_in: 1 } | undefined = await this.modals.open(form, {
      details,
      sharedTicket: this.sharedTicket,
    });
    this.load(closed && { clse_in: closed.close_in, tckt_sts_nm: 'Closed' });
  }

  protected async escalateOrInspect(details: TicketDetails, type: 'Escalate' | 'Inspections') {
    const form = import('../grievance-inspctns/grievance-inspctns.component').then(
      (m) => m.GrievanceInspctnsComponent,
    );
    this.load(await this.modals.open(form, { details, type, sharedTicket: this.sharedTicket }));
  }
}
