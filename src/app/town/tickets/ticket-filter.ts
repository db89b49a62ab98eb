import { computed, effect, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import funnel from '@icons/funnel.svg';
import funnelOutline from '@icons/funnel-outline.svg';
import { rememberedChoice } from '@app/providers/screens/screens';
import { shownDay } from '@app/ui/shown-day';
import type { FilterSettings } from './grievance-filter.page';
import { GrievanceFilter } from './tickets.records';
import { Modals } from '@app/ui/page/modals';

addIcons({ funnel, funnelOutline });

/** The filter of a screen's tickets. Create it in an injection context. */
export class TicketFilter {
  private readonly modals = inject(Modals);

  private readonly rememberedFilter = rememberedChoice(
    (): { filter: GrievanceFilter; areaName: string } | undefined => undefined,
    'filter',
  );
  private readonly validFilter = computed(() => {
    const remembered = this.rememberedFilter();
    return remembered?.areaName === this.areaName() ? remembered.filter : undefined;
  });
  private readonly fromDay = shownDay({
    daysAgo: () => 30,
    initialDay: () => this.validFilter()?.date1 ?? undefined,
  });
  private readonly toDay = shownDay({ initialDay: () => this.validFilter()?.date2 ?? undefined });
  readonly currentFilter = computed(() => {
    const filter = this.validFilter();
    return (
      filter && { ...filter, date1: filter.date1 && this.fromDay(), date2: filter.date2 && this.toDay() }
    );
  });
  readonly query = computed(() => ({
    tckt_sb_ctgry_id: this.validFilter()?.tckt_sb_ctgry_id ?? '',
    tckt_ctgry_id: this.validFilter()?.tckt_ctgry_id ?? '',
    dtFrom: this.currentFilter()?.date1 ?? '',
    dtTo: this.currentFilter()?.date2 ?? '',
  }));
  readonly icon = computed(() => {
    const { date1, date2, tckt_ctgry_id } = this.validFilter() ?? {};
    return date1 || date2 || tckt_ctgry_id?.length ? 'funnel' : 'funnel-outline';
  });

  /** The filter is removed when `areaName()` returns something new, such as another secretariat. */
  constructor(
    private readonly settings: FilterSettings,
    private readonly onChange: () => unknown,
    private readonly areaName = () => '',
  ) {
    effect(() => {
      if (!this.validFilter()) this.rememberedFilter.set(undefined);
    });
  }

  async change() {
    const page = import('./grievance-filter.page').then((m) => m.GrievanceFilterPage);
    const newFilter: GrievanceFilter | undefined = await this.modals.open(page, {
      excludedTracks: this.currentFilter(),
      settings: this.settings,
    });
    if (!newFilter) return;
    this.rememberedFilter.set({ filter: newFilter, areaName: this.areaName() });
    this.onChange();
  }
}
