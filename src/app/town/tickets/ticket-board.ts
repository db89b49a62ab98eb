import { computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { hasLevel } from '@app/providers/roles';
import { Session } from '@app/providers/api-service/session';
import { rememberedChoice } from '@app/providers/screens/screens';
import { ALL_TICKETS_FILTER, REGISTERED_CARD_CODE } from './ticket-api';
import { TicketCounts, TicketGroup } from './tickets.records';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';

const ESCALATED_CARD_CODE = 11;
const ALL_CARD_CODES = [ESCALATED_CARD_CODE, 1, 10, 8, REGISTERED_CARD_CODE];

const CARDS: { code: number; label: string; count: keyof TicketCounts }[] = [
  { code: 1, label: 'In Progress', count: 'inprogress' },
  { code: 10, label: 'Redressed', count: 'closed' },
  { code: ESCALATED_CARD_CODE, label: 'Escalated', count: 'Esclated' },
  { code: 8, label: 'Reopened', count: 'reopned' },
  { code: REGISTERED_CARD_CODE, label: 'Registered', count: 'total' },
];

interface TicketBoardSettings {
  counts: () => [rte: string, post?: object];
  /** route of the list */
  list: string;
  /** Returns more values for the list's request, such as a filter. */
  query: () => object;
  failed: string;
  /** 2: grievances (default), 3: service requests */
  type?: 2 | 3;
  /** codes of the `CARDS` to show, the preselected one first. Default: all */
  cards?: readonly number[];
  /** address of a ticket's screen. Default: the screen of grievances */
  details?: string;
}

export interface KeyedTicketGroup extends TicketGroup {
  /** unique, even if several categories have the same name */
  key: string;
}

/**
 * The tickets on a screen: cards that count them by status, and the list of the selected card.
 *
 * A screen creates its board as a field, and passes it to `<app-ticket-cards>` and `<app-ticket-list>`. It calls
 * `refresh()` when it is entered, and `load()` to reload only the list, such as after a new filter.
 */
export class TicketBoard {
  private readonly api = inject(Api);
  private readonly session = inject(Session);

  private readonly receivesEscalations = computed(
    () => hasLevel('town', this.session.role()) || hasLevel('district', this.session.role()),
  );
  readonly counts = new Loadable<TicketCounts[]>([]);
  private readonly cardCodes = computed(() =>
    (this.settings.cards ?? ALL_CARD_CODES).filter(
      (code) => code !== ESCALATED_CARD_CODE || this.receivesEscalations(),
    ),
  );
  private readonly selectedCard = rememberedChoice(() => this.cardCodes()[0]);
  readonly cards = computed(() => {
    const counts = this.counts.value().at(0);
    return CARDS.filter(({ code }) => this.cardCodes().includes(code)).map(
      ({ code, label, count }): Figure => ({
        label,
        value: counts && (counts[count] || 0),
        onTap: () => this.selectCard(code),
        isSelected: code === this.selectedCard(),
      }),
    );
  });
  readonly groups = new Loadable<KeyedTicketGroup[]>([]);
  /** The latest request for the list. When it changes, the list forgets which categories were expanded. */
  readonly latestRequestBody = signal('');

  constructor(readonly settings: TicketBoardSettings) {}

  refresh() {
    const [rte, post] = this.settings.counts();
    this.api.load(this.counts, rte, { post, quiet: true });
    return this.load();
  }

  load() {
    const { list, query, failed, type = 2 } = this.settings;
    const common = { ...ALL_TICKETS_FILTER, tckt_type_id: type };
    const post = {
      ...common,
      sprt_usr_id: this.session.user()?.usr_id,
      griddata: this.selectedCard(),
      ...query(),
    };
    this.latestRequestBody.set(JSON.stringify(post));
    return this.api.load(this.groups, list, { post, failed, convert: addKeys });
  }

  private selectCard(card: number) {
    this.selectedCard.set(card);
    return this.load();
  }
}

function addKeys(all: TicketGroup[] | null): KeyedTicketGroup[] {
  const names = new Map<string, number>();
  return (all ?? [])
    .filter(({ hide }) => !hide)
    .map((group) => {
      const name = `${group.tckt_ctgry_nm ?? ''}`;
      const nth = (names.get(name) ?? 0) + 1;
      names.set(name, nth);
      return { ...group, key: `${nth} ${name}` };
    });
}
