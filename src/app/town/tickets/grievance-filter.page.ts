import { Component, OnInit, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { localDay } from '@app/providers/days';
import { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import {
  CATEGORY_SEARCH_OPTIONS,
  GrievanceFilter,
  TicketCategory,
  TicketSource,
  TicketSubCategory,
} from './tickets.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { shownDay } from '@app/ui/shown-day';
import { MatchingGroup, searchGroups } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';

export interface FilterSettings {
  heading: string;
  /** route of the categories */
  categories: string;
  /** whether users filter by whole categories */
  selectsWholeCategories?: boolean;
}

type Ids = readonly (number | string)[];

/** A modal with the filter of a grievance list. Returns a `GrievanceFilter`. */
@Component({
  selector: 'app-grievance-filter',
  imports: [UI_COMPONENTS],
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

  protected readonly fromDay = shownDay({ daysAgo: () => 30, initialDay: () => this.initialDayOf('date1') });
  protected readonly toDay = shownDay({ initialDay: () => this.initialDayOf('date2') });
  protected readonly search = signal('');
  protected readonly categories = new Loadable<TicketCategory[]>([]);
  protected readonly visibleCategories = computed(() =>
    searchGroups(
      this.categories.value(),
      ({ tckt_sb_ctgry }) => (this.settings().selectsWholeCategories ? [] : tckt_sb_ctgry),
      this.search(),
      CATEGORY_SEARCH_OPTIONS,
    ),
  );
  protected readonly heightOf = ({ rows }: MatchingGroup<TicketCategory, TicketSubCategory>) =>
    53 * (rows.length + 1);
  protected readonly selectedIds = linkedSignal<Ids>(() => {
    const { tckt_sb_ctgry_id, tckt_ctgry_id } = this.excludedTracks() ?? {};
    const idsInUse = (this.settings().selectsWholeCategories ? tckt_ctgry_id : tckt_sb_ctgry_id) || [];
    if (!this.categories.isKnown()) return idsInUse;
    const ids = this.categories.value().flatMap((category) => this.idsOf(category));
    return ids.filter((id) => idsInUse.some((it) => sameId(it, id)));
  });
  protected readonly sources = new Loadable<TicketSource[]>([]);
  protected readonly source = linkedSignal(() => {
    const idInUse = this.excludedTracks()?.tckt_srce_id;
    return this.sources.value().find(({ tckt_srce_id }) => sameId(tckt_srce_id, idInUse)) ?? null;
  });

  protected readonly emptyFilter: GrievanceFilter = {
    tckt_sb_ctgry_id: '',
    date1: null,
    date2: null,
    tckt_srce_id: '',
  };

  constructor() {
    // A period needs two days: a missing one becomes today.
    effect(() => {
      const [fromDay, toDay] = [this.fromDay(), this.toDay()];
      if (!fromDay !== !toDay) (fromDay ? this.toDay : this.fromDay).set(localDay());
    });
  }

  ngOnInit() {
    this.api.load(this.categories, this.settings().categories);
    if (!this.settings().selectsWholeCategories)
      this.api.load(this.sources, 'open/grievances/ticket/source', { quiet: true });
  }

  private initialDayOf(date: 'date1' | 'date2') {
    return this.excludedTracks()?.[date] ?? (this.settings().selectsWholeCategories ? '' : undefined);
  }

  protected idsOf({ tckt_ctgry_id, tckt_sb_ctgry }: TicketCategory): Ids {
    if (this.settings().selectsWholeCategories) return [tckt_ctgry_id];
    return (tckt_sb_ctgry ?? []).map(({ tckt_sb_ctgry_id }) => tckt_sb_ctgry_id);
  }

  /** Whether a checkbox is ticked. A category's checkbox stands for all its sub-categories. */
  protected isSelected(ids: Ids) {
    return ids.length > 0 && ids.every((id) => this.selectedIds().includes(id));
  }

  protected toggleSelection(ids: Ids) {
    const others = this.selectedIds().filter((id) => !ids.includes(id));
    const missing = ids.filter((id) => !this.selectedIds().includes(id));
    this.selectedIds.set(missing.length ? [...this.selectedIds(), ...missing] : others);
  }

  protected applyFilters() {
    const [date1, date2] = [this.fromDay(), this.toDay()];
    if (date1 && date2 && date1 > date2)
      return this.messages.toast('From date cannot be greater than To date', 2000, {
        hasDismissButton: true,
      });
    const selectedIds = [...this.selectedIds()];
    const source = this.sources.isKnown() ? this.source() : this.excludedTracks();
    return this.close({
      ...(this.settings().selectsWholeCategories
        ? { tckt_ctgry_id: selectedIds, tckt_sb_ctgry_id: '' }
        : { tckt_sb_ctgry_id: selectedIds }),
      date1,
      date2,
      tckt_srce_id: source?.tckt_srce_id ?? '',
    });
  }

  protected resetFilter() {
    if (!this.settings().selectsWholeCategories) this.close(this.emptyFilter);
  }

  protected close(result: GrievanceFilter) {
    return this.modals.close(result);
  }
}
