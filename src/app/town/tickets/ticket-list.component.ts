import { Component, computed, effect, input, linkedSignal } from '@angular/core';
import { TicketGroup, TicketRow } from './tickets.records';
import { BLOCKS } from '@app/ui/blocks';
import { Matches, matchingGroups } from '@app/ui/matching';
import { ListedGroup, TicketBoard } from './ticket-board';
import { TicketRowComponent } from './ticket-row.component';
import { ticketTexts } from './ticket-texts';

type FoundTickets = Matches<ListedGroup, TicketRow>[];

const MAX_EXPANDED_BY_SEARCH = 5;

/** The list of a `TicketBoard`, by category. Projected content appears if the list is empty. */
@Component({
  selector: 'app-ticket-list',
  imports: [BLOCKS, TicketRowComponent],
  templateUrl: './ticket-list.component.html',
  styleUrl: './ticket-list.component.css',
})
export class TicketListComponent {
  readonly board = input.required<TicketBoard>();
  readonly search = input('');
  readonly empty = input('No tickets found');
  readonly kind = input<'grievance' | 'escalation' | 'service'>('grievance');
  /** Returns a category's heading. Without a heading, the category can't be collapsed. */
  readonly headed = input(categoryHeading);

  private readonly texts = ticketTexts(() => this.board().groups.value().flatMap(visibleTickets));
  protected readonly shown = computed(() => this.matching(this.search()));
  /** If a search finds nothing, the previous tickets are only hidden, because rendering them again is slow. */
  protected readonly drawn = linkedSignal<FoundTickets, FoundTickets>({
    source: this.shown,
    computation: (shown, before) =>
      before && !shown.length && this.board().groups.value().length ? before.value : shown,
  });
  /** Keys of the expanded categories. */
  protected readonly open = linkedSignal<string, ReadonlySet<string> | undefined>({
    source: () => this.board().asked() + this.search().trim(),
    computation: (asked, before) => {
      if (before?.source === asked && before.value) return before.value;
      const first = this.drawn().slice(0, this.search().trim() ? MAX_EXPANDED_BY_SEARCH : 1);
      return first.length ? new Set(first.map(({ group }) => group.key)) : undefined;
    },
  });

  protected readonly rowHeight = 180;
  protected readonly heightOf = ({ group, rows }: Matches<ListedGroup, TicketRow>) =>
    52 + (this.open()?.has(group.key) ? rows.length * this.rowHeight : 0);

  constructor() {
    // Search once while idle: the cached texts make the user's first search fast.
    effect(() => {
      this.texts();
      window.requestIdleCallback?.(() => this.matching('any'));
    });
  }

  protected turn({ key }: ListedGroup) {
    const open = new Set(this.open());
    if (!open.delete(key)) open.add(key);
    this.open.set(open);
  }

  private matching(search: string): FoundTickets {
    const shows = { name: 'tckt_ctgry_nm', row: this.texts() } as const;
    return matchingGroups(this.board().groups.value(), visibleTickets, search, shows);
  }
}

const visibleTickets = ({ details }: TicketGroup) => (details ?? []).filter(({ hide }) => !hide);

export function categoryHeading({ tckt_ctgry_nm, details }: TicketGroup) {
  const name = tckt_ctgry_nm && tckt_ctgry_nm !== 'null' ? tckt_ctgry_nm : 'Category (NA)';
  return `${name} [${details?.length ?? ''}]`;
}
