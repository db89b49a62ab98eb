import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import call from '@icons/call.svg';
import search from '@icons/search.svg';
import ticket from '@icons/ticket.svg';
import { Api } from '@app/providers/api-service/api';
import { TicketRow } from '@app/town/tickets/tickets.records';
import { TicketRowComponent } from '@app/town/tickets/ticket-row.component';
import { BLOCKS } from '@app/ui/blocks';
import { PHONE } from '@app/ui/text-field/typed';

addIcons({ call, search, ticket });

type SearchType = 'tckt_id' | 'ctzn_ph';

const TYPES = {
  tckt_id: { label: 'Ticket ID', name: 'ticket ID', pattern: /^\d+$/, takes: undefined, icon: 'ticket' },
  ctzn_ph: { label: 'Phone Number', name: 'phone number', pattern: PHONE[0], takes: 'phone', icon: 'call' },
} as const;

/** Finds tickets by their number or the citizen's phone number. */
@Component({
  selector: 'app-search-grievance',
  imports: [BLOCKS, TicketRowComponent],
  templateUrl: './search-grievance.component.html',
  styleUrl: './search-grievance.component.css',
})
export default class SearchGrievanceComponent {
  private readonly api = inject(Api);

  protected readonly searchType = signal<SearchType>('ctzn_ph');
  protected readonly type = computed(() => TYPES[this.searchType()]);
  protected readonly text = signal('');
  /** The body of the running search request; undefined if there is none. */
  protected readonly asked = signal<object | undefined>(undefined);
  protected readonly found = signal<TicketRow[]>([]);
  /** The ticket ID or phone number that the listed tickets match. */
  protected readonly foundFor = signal('');
  protected readonly showError = signal(false);
  private readonly failed = signal(false);
  protected readonly error = computed(() => {
    if (!this.text().trim()) return `Please enter a ${this.type().name}`;
    return this.failed()
      ? 'The search needs a connection. Please try again.'
      : 'Invalid ticket ID/Ticket ID not found. Please try again.';
  });

  protected onSearchTypeChange(type: SearchType) {
    this.searchType.set(type);
    this.text.set('');
    this.asked.set(undefined);
    this.found.set([]);
    this.showError.set(false);
  }

  protected async submt() {
    const text = this.text().trim().replace(/^#/, '');
    this.failed.set(false);
    this.showError.set(!this.type().pattern.test(text));
    if (this.showError()) return;
    const body = { tckt_id: '', ctzn_ph: '', [this.searchType()]: text };
    this.asked.set(body);
    const reply = await this.api.reply<TicketRow[]>('support/grievances/search', { post: body });
    if (this.asked() !== body) return;
    this.asked.set(undefined);
    const found = (reply?.status === 200 && reply.data) || [];
    this.failed.set(!reply);
    this.showError.set(!found.length);
    if (!found.length) return;
    this.found.set(found);
    this.foundFor.set(text);
  }
}
