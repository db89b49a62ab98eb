import { Component, OnInit, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { localDay } from '@app/providers/days';
import { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/same';
import {
  CATEGORY_TEXTS,
  GrievanceFilter,
  TicketCategory,
  TicketSource,
  TicketSubCategory,
} from './tickets.records';
import { BLOCKS } from '@app/ui/blocks';
import { shownDay } from '@app/ui/shown-day';
import { Matches, matchingGroups } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';

export interface FilterSettings {
  heading: string;
  /** route of the categories */
  categories: string;
  /** whether users filter by whole categories */
  whole?: boolean;
}

type Ids = readonly (number | string)[];

/** A modal with the filter of a grievance list. Returns a `GrievanceFilter`. */
@Component({
  selector: 'app-grievance-filter',
  imports: [BLOCKS],
  templateUrl: './grievance-filter.page.html',
  styleUrl: './grievance-filter.page.css',
})
export class GrievanceFilterPage implements OnInit {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  /** The list's current filter. The modal starts with it. */
  readonly excludedTracks = input<GrievanceFilter>();
  readonly settings = input.required<FilterSettings>();

  protected readonly from = shownDay({ daysAgo: () => 30, initialDay: () => this.dayInUse('date1') });
  protected readonly to = shownDay({ initialDay: () => this.dayInUse('date2') });
  protected readonly search = signal('');
  protected readonly categories = new Loadable<TicketCategory[]>([]);
  protected readonly shown = computed(() =>
    matchingGroups(
      this.categories.value(),
      ({ tckt_sb_ctgry }) => (this.settings().whole ? [] : tckt_sb_ctgry),
      this.search(),
      CATEGORY_TEXTS,
    ),
  );
  protected readonly heightOf = ({ rows }: Matches<TicketCategory, TicketSubCategory>) =>
    53 * (rows.length + 1);
  protected readonly chosen = linkedSignal<Ids>(() => {
    const { tckt_sb_ctgry_id, tckt_ctgry_id } = this.excludedTracks() ?? {};
    const idsInUse = (this.settings().whole ? tckt_ctgry_id : tckt_sb_ctgry_id) || [];
    if (!this.categories.isKnown()) return idsInUse;
    const ids = this.categories.value().flatMap((category) => this.idsOf(category));
    return ids.filter((id) => idsInUse.some((it) => sameId(it, id)));
  });
  protected readonly sources = new Loadable<TicketSource[]>([]);
  protected readonly source = linkedSignal(() => {
    const idInUse = this.excludedTracks()?.tckt_srce_id;
    return this.sources.value().find(({ tckt_srce_id }) => sameId(tckt_srce_id, idInUse)) ?? null;
  });

  protected readonly cleared: GrievanceFilter = {
    tckt_sb_ctgry_id: '',
    date1: null,
    date2: null,
    tckt_srce_id: '',
  };

  constructor() {
    // A period needs two days: a missing one becomes today.
    effect(() => {
      const [from, to] = [this.from(), this.to()];
      if (!from !== !to) (from ? this.to : this.from).set(localDay());
    });
  }

  ngOnInit() {
    this.api.load(this.categories, this.settings().categories);
    if (!this.settings().whole) this.api.load(this.sources, 'open/grievances/ticket/source', { quiet: true });
  }

  private dayInUse(date: 'date1' | 'date2') {
    return this.excludedTracks()?.[date] ?? (this.settings().whole ? '' : undefined);
  }

  protected idsOf({ tckt_ctgry_id, tckt_sb_ctgry }: TicketCategory): Ids {
    if (this.settings().whole) return [tckt_ctgry_id];
    return (tckt_sb_ctgry ?? []).map(({ tckt_sb_ctgry_id }) => tckt_sb_ctgry_id);
  }

  /** Whether a checkbox is ticked. A category's checkbox stands for all its sub-categories. */
  protected has(ids: Ids) {
    return ids.length > 0 && ids.every((id) => this.chosen().includes(id));
  }

  protected turn(ids: Ids) {
    const others = this.chosen().filter((id) => !ids.includes(id));
    const missing = ids.filter((id) => !this.chosen().includes(id));
    this.chosen.set(missing.length ? [...this.chosen(), ...missing] : others);
  }

  protected applyFilters() {
    const [date1, date2] = [this.from(), this.to()];
    if (date1 && date2 && date1 > date2)
      return this.messages.toast('From date cannot be greater than To date', 2000, { dismiss: true });
    const chosen = [...this.chosen()];
    const source = this.sources.isKnown() ? this.source() : this.excludedTracks();
    return this.close({
      ...(this.settings().whole
        ? { tckt_ctgry_id: chosen, tckt_sb_ctgry_id: '' }
        : { tckt_sb_ctgry_id: chosen }),
      date1,
      date2,
      tckt_srce_id: source?.tckt_srce_id ?? '',
    });
  }

  protected dayRestored() {
    if (!this.settings().whole) this.close(this.cleared);
  }

  protected close(result: GrievanceFilter) {
    return this.modals.close(result);
  }
}
