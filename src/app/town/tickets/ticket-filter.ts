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

  private readonly latest = rememberedChoice(
    (): { filter: GrievanceFilter; place: string } | undefined => undefined,
    'filter',
  );
  private readonly filter = computed(() => {
    const latest = this.latest();
    return latest?.place === this.place() ? latest.filter : undefined;
  });
  private readonly from = shownDay({
    daysAgo: () => 30,
    initialDay: () => this.filter()?.date1 ?? undefined,
  });
  private readonly to = shownDay({ initialDay: () => this.filter()?.date2 ?? undefined });
  readonly chosen = computed(() => {
    const filter = this.filter();
    return filter && { ...filter, date1: filter.date1 && this.from(), date2: filter.date2 && this.to() };
  });
  readonly query = computed(() => ({
    tckt_sb_ctgry_id: this.filter()?.tckt_sb_ctgry_id ?? '',
    tckt_ctgry_id: this.filter()?.tckt_ctgry_id ?? '',
    dtFrom: this.chosen()?.date1 ?? '',
    dtTo: this.chosen()?.date2 ?? '',
  }));
  readonly icon = computed(() => {
    const { date1, date2, tckt_ctgry_id } = this.filter() ?? {};
    return date1 || date2 || tckt_ctgry_id?.length ? 'funnel' : 'funnel-outline';
  });

  /** The filter is removed when `place()` returns something new, such as another secretariat. */
  constructor(
    private readonly settings: FilterSettings,
    private readonly changed: () => unknown,
    private readonly place = () => '',
  ) {
    effect(() => {
      if (!this.filter()) this.latest.set(undefined);
    });
  }

  async change() {
    const page = import('./grievance-filter.page').then((m) => m.GrievanceFilterPage);
    const chosen: GrievanceFilter | undefined = await this.modals.open(page, {
      excludedTracks: this.chosen(),
      settings: this.settings,
    });
    if (!chosen) return;
    this.latest.set({ filter: chosen, place: this.place() });
    this.changed();
  }
}
