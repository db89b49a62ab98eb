import { Component, computed, effect, input, linkedSignal } from '@angular/core';
import { TicketGroup, TicketRow } from './tickets.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { MatchingGroup, searchGroups } from '@app/ui/search-rows';
import { KeyedTicketGroup, TicketBoard } from './ticket-board';
import { TicketRowComponent } from './ticket-row.component';
import { createTicketSearchTexts } from './ticket-texts';

type TicketMatches = MatchingGroup<KeyedTicketGroup, TicketRow>[];

const MAX_EXPANDED_BY_SEARCH = 5;

/** The list of a `TicketBoard`, by category. Projected content appears if the list is empty. */
@Component({
  selector: 'app-ticket-list',
  imports: [UI_COMPONENTS, TicketRowComponent],
  templateUrl: './ticket-list.component.html',
  styleUrl: './ticket-list.component.css',
})
export class TicketListComponent {
  readonly ticketBoard = input.required<TicketBoard>();
  readonly search = input('');
  readonly empty = input('No tickets found');
  readonly kind = input<'grievance' | 'escalation' | 'service'>('grievance');
  /** Returns a category's heading. Without a heading, the category can't be collapsed. */
  readonly headingOf = input(categoryHeading);

  private readonly searchedTexts = createTicketSearchTexts(() =>
    this.ticketBoard().groups.value().flatMap(visibleTickets),
  );
  protected readonly visibleGroups = computed(() => this.findMatches(this.search()));
  /** If a search finds nothing, the previous tickets are only hidden, because rendering them again is slow. */
  protected readonly renderedGroups = linkedSignal<TicketMatches, TicketMatches>({
    source: this.visibleGroups,
    computation: (visibleGroups, previous) =>
      previous && !visibleGroups.length && this.ticketBoard().groups.value().length
        ? previous.value
        : visibleGroups,
  });
  /** Keys of the expanded categories. */
  protected readonly expandedKeys = linkedSignal<string, ReadonlySet<string> | undefined>({
    source: () => this.ticketBoard().latestRequestBody() + this.search().trim(),
    computation: (request, previous) => {
      if (previous?.source === request && previous.value) return previous.value;
      const firstGroups = this.renderedGroups().slice(0, this.search().trim() ? MAX_EXPANDED_BY_SEARCH : 1);
      return firstGroups.length ? new Set(firstGroups.map(({ group }) => group.key)) : undefined;
    },
  });

  protected readonly rowHeight = 180;
  protected readonly heightOf = ({ group, rows }: MatchingGroup<KeyedTicketGroup, TicketRow>) =>
    52 + (this.expandedKeys()?.has(group.key) ? rows.length * this.rowHeight : 0);

  constructor() {
    // Search once while idle: the cached texts make the user's first search fast.
    effect(() => {
      this.searchedTexts();
      window.requestIdleCallback?.(() => this.findMatches('any'));
    });
  }

  protected toggleGroup({ key }: KeyedTicketGroup) {
    const keys = new Set(this.expandedKeys());
    if (!keys.delete(key)) keys.add(key);
    this.expandedKeys.set(keys);
  }

  private findMatches(search: string): TicketMatches {
    const searched = { nameKey: 'tckt_ctgry_nm', textsOf: this.searchedTexts() } as const;
    return searchGroups(this.ticketBoard().groups.value(), visibleTickets, search, searched);
  }
}

const visibleTickets = ({ details }: TicketGroup) => (details ?? []).filter(({ hide }) => !hide);

export function categoryHeading({ tckt_ctgry_nm, details }: TicketGroup) {
  const name = tckt_ctgry_nm && tckt_ctgry_nm !== 'null' ? tckt_ctgry_nm : 'Category (NA)';
  return `${name} [${details?.length ?? ''}]`;
}
