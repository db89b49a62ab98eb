import { computed, inject, signal } from '@angular/core';
import { Ask } from '../../providers/api-service/ask';
import { Loaded } from '../../providers/loaded';
import { Old } from '../../providers/api-service/api.service';
import { isAt } from '../../providers/api-service/roles';
import { Session } from '../../providers/api-service/session';
import { GrievancesData } from './grievances-data';
import { GrievanceFilter, TicketCounts, TicketGroup } from './tickets.records';
import { Figure } from '../../ui/figure-cards/figure-cards.component';

const IN_PROGRESS = 1;
const ESCALATED = 11;

/** The count cards: the server's code of each, its label, and its number in the counts. */
const CARDS: { code: number; label: string; count: keyof TicketCounts }[] = [
  { code: IN_PROGRESS, label: 'In Progress', count: 'inprogress' },
  { code: 10, label: 'Redressed', count: 'closed' },
  { code: ESCALATED, label: 'Escalated', count: 'Esclated' },
  { code: 8, label: 'Reopened', count: 'reopned' },
  { code: 4, label: 'Registered', count: 'total' },
];

interface Sources {
  counts: () => Old<TicketCounts[]>;
  /** route of the list, and what it asks for beside the user and the chosen card */
  list: string;
  query: () => object;
  /** text when the list doesn't come */
  failed: string;
}

/** The tickets of a screen: how many there are of each kind, and the list of the chosen kind. */
export class TicketBoard {
  private readonly ask = inject(Ask);
  private readonly data = inject(GrievancesData);
  private readonly session = inject(Session);

  /** Towns and districts are where secretariats escalate to. */
  private readonly escalatedTo = computed(
    () => isAt('town', this.session.role()) || isAt('district', this.session.role()),
  );
  private readonly counts = signal<TicketCounts | null>(null);
  readonly card = signal(this.firstCard());
  /** Empty until the server has counted. */
  readonly cards = computed(() => {
    const counts = this.counts();
    if (!counts) return [];
    return CARDS.filter(({ code }) => code !== ESCALATED || this.escalatedTo()).map(
      ({ code, label, count }): Figure => ({
        label,
        value: counts[count] || 0,
        tap: () => this.choose(code),
        chosen: code === this.card(),
      }),
    );
  });
  readonly groups = new Loaded<TicketGroup[]>([]);
  /** What the list was asked for: tells one list from the next. */
  readonly asked = signal('');

  constructor(private readonly from: Sources) {}

  /** Shows the card that the user's level starts with, counted anew. */
  enter() {
    this.count();
    return this.choose(this.firstCard());
  }

  choose(card: number) {
    this.card.set(card);
    return this.load();
  }

  load() {
    const { list, query, failed } = this.from;
    const common = { cc_tckt_sts_cd: '', tckt_src_id: '', wrd_id: '', tckt_type_id: 2, CARD: 0 };
    const body = { ...common, sprt_usr_id: this.session.user()?.usr_id, griddata: this.card(), ...query() };
    const asked = JSON.stringify(body);
    // the same list is renewed in place: whoever comes back from a ticket goes on where they were
    if (asked !== this.asked()) this.groups.clear();
    this.asked.set(asked);
    return this.ask.loadOld(this.groups, this.data.getList<TicketGroup[]>(list, body), { failed });
  }

  async count() {
    const options = { overlay: false, refused: '', latest: this.counts };
    const counts = await this.ask.data(this.from.counts(), options);
    if (counts?.[0]) this.counts.set(counts[0]);
  }

  private firstCard() {
    return this.escalatedTo() ? ESCALATED : IN_PROGRESS;
  }
}

/** What a filter asks for, in the fields of the list's query. */
export function chosenIn(filter: GrievanceFilter | undefined, tckt_ctgry_id?: number) {
  return {
    tckt_sb_ctgry_id: filter?.tckt_sb_ctgry_id ?? '',
    tckt_ctgry_id: tckt_ctgry_id ?? '',
    dtFrom: filter?.date1 ?? '',
    dtTo: filter?.date2 ?? '',
  };
}
