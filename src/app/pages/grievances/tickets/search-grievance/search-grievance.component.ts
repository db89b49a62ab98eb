import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import call from '@icons/call.svg';
import search from '@icons/search.svg';
import ticket from '@icons/ticket.svg';
import { Api } from '@app/providers/api-service/api';
import { TicketRow } from '@app/town/tickets/tickets.records';
import { TicketRowComponent } from '@app/town/tickets/ticket-row.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { PHONE_PATTERN } from '@app/ui/text-field/normalise-input';

addIcons({ call, search, ticket });

type SearchType = 'tckt_id' | 'ctzn_ph';

const SEARCH_TYPES = {
  tckt_id: { label: 'Ticket ID', name: 'ticket ID', pattern: /^\d+$/, inputKind: undefined, icon: 'ticket' },
  ctzn_ph: {
    label: 'Phone Number',
    name: 'phone number',
    pattern: PHONE_PATTERN[0],
    inputKind: 'phone',
    icon: 'call',
  },
} as const;

/** Finds tickets by their number or the citizen's phone number. */
@Component({
  selector: 'app-search-grievance',
  imports: [UI_COMPONENTS, TicketRowComponent],
  templateUrl: './search-grievance.component.html',
  styleUrl: './search-grievance.component.css',
})
export default class SearchGrievanceComponent {
  private readonly api = inject(Api);

  protected readonly searchType = signal<SearchType>('ctzn_ph');
  protected readonly typeSettings = computed(() => SEARCH_TYPES[this.searchType()]);
  protected readonly text = signal('');
  /** The body of the running search request; undefined if there is none. */
  protected readonly pendingRequest = signal<object | undefined>(undefined);
  protected readonly foundTickets = signal<TicketRow[]>([]);
  /** The ticket ID or phone number that the listed tickets match. */
  protected readonly matchedText = signal('');
  protected readonly showError = signal(false);
  private readonly hasFailed = signal(false);
  protected readonly error = computed(() => {
    if (!this.text().trim()) return `Please enter a ${this.typeSettings().name}`;
    return this.hasFailed()
      ? 'The search needs a connection. Please try again.'
      : 'Invalid ticket ID/Ticket ID not found. Please try again.';
  });

  protected onSearchTypeChange(type: SearchType) {
    this.searchType.set(type);
    this.text.set('');
    this.pendingRequest.set(undefined);
    this.foundTickets.set([]);
    this.showError.set(false);
  }

  protected async submt() {
    const text = this.text().trim().replace(/^#/, '');
    this.hasFailed.set(false);
    this.showError.set(!this.typeSettings().pattern.test(text));
    if (this.showError()) return;
    const body = { tckt_id: '', ctzn_ph: '', [this.searchType()]: text };
    this.pendingRequest.set(body);
    const reply = await this.api.getReply<TicketRow[]>('support/grievances/search', { post: body });
    if (this.pendingRequest() !== body) return;
    this.pendingRequest.set(undefined);
    const foundTickets = (reply?.status === 200 && reply.data) || [];
    this.hasFailed.set(!reply);
    this.showError.set(!foundTickets.length);
    if (!foundTickets.length) return;
    this.foundTickets.set(foundTickets);
    this.matchedText.set(text);
  }
}
