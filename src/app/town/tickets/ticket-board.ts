import { computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { isAt } from '@app/providers/roles';
import { Session } from '@app/providers/api-service/session';
import { chosenHere } from '@app/providers/screens/screens';
import { EVERY_TICKET, REGISTERED } from './ticket-api';
import { TicketCounts, TicketGroup } from './tickets.records';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';

const ESCALATED = 11;
const ALL = [ESCALATED, 1, 10, 8, REGISTERED];

/** The count cards: the server's code of each, its label, and its number in the counts. */
const CARDS: { code: number; label: string; count: keyof TicketCounts }[] = [
  { code: 1, label: 'In Progress', count: 'inprogress' },
  { code: 10, label: 'Redressed', count: 'closed' },
  { code: ESCALATED, label: 'Escalated', count: 'Esclated' },
  { code: 8, label: 'Reopened', count: 'reopned' },
  { code: REGISTERED, label: 'Registered', count: 'total' },
];

interface Settings {
  /** route of the counts, and what it takes if it isn't merely read */
  counts: () => [rte: string, post?: object];
  /** route of the list, and what it is asked for beside the user and the chosen card */
  list: string;
  query: () => object;
  /** text when the list doesn't come */
  failed: string;
  /** 2: grievances, 3: requests for a service */
  type?: 2 | 3;
  /** codes of the cards, beginning with the one that is chosen first */
  cards?: readonly number[];
  /** address of the screen that shows a ticket; it is handed over */
  details?: string;
}

/** The tickets of a category in their list. */
export interface ListedGroup extends TicketGroup {
  /** tells it from the others, also from those of the same name */
  key: string;
}

/** The tickets of a screen: how many there are of each kind, and the list of the chosen kind. */
export class TicketBoard {
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);

  /** Towns and districts are where secretariats escalate to. */
  private readonly escalatedTo = computed(
    () => isAt('town', this.session.role()) || isAt('district', this.session.role()),
  );
  readonly counts = new Loaded<TicketCounts[]>([]);
  private readonly codes = computed(() =>
    (this.settings.cards ?? ALL).filter((code) => code !== ESCALATED || this.escalatedTo()),
  );
  private readonly card = chosenHere(() => this.codes()[0]);
  /** Without numbers until the server has counted. */
  readonly cards = computed(() => {
    const counts = this.counts.value().at(0);
    return CARDS.filter(({ code }) => this.codes().includes(code)).map(({ code, label, count }): Figure => ({
      label,
      value: counts && (counts[count] || 0),
      tap: () => this.choose(code),
      chosen: code === this.card(),
    }));
  });
  readonly groups = new Loaded<ListedGroup[]>([]);
  /** What the list was asked for: tells one list from the next. */
  readonly asked = signal('');

  constructor(readonly settings: Settings) {}

  /** Counts anew and lists the tickets of the chosen card. */
  refresh() {
    const [rte, post] = this.settings.counts();
    this.ask.load(this.counts, rte, { post, quiet: true });
    return this.load();
  }

  load() {
    const { list, query, failed, type = 2 } = this.settings;
    const common = { ...EVERY_TICKET, tckt_type_id: type };
    const post = { ...common, sprt_usr_id: this.session.user()?.usr_id, griddata: this.card(), ...query() };
    this.asked.set(JSON.stringify(post));
    return this.ask.load(this.groups, list, { post, failed, as: listed });
  }

  private choose(card: number) {
    this.card.set(card);
    return this.load();
  }
}

function listed(all: TicketGroup[] | null): ListedGroup[] {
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
