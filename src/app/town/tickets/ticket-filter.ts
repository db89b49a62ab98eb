import { computed, effect, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import funnel from '@icons/funnel.svg';
import funnelOutline from '@icons/funnel-outline.svg';
import { chosenHere } from '@app/providers/screens/screens';
import { shownDay } from '@app/ui/shown-day';
import type { FilterSettings } from './grievance-filter.page';
import { GrievanceFilter } from './tickets.records';
import { Modals } from '@app/ui/page/modals';

addIcons({ funnel, funnelOutline });

/** What the tickets of a screen are narrowed to. To be made where `inject` works. */
export class TicketFilter {
  private readonly modals = inject(Modals);

  /** What was chosen, and for which place: another place has tickets of its own. */
  private readonly kept = chosenHere(
    (): { filter: GrievanceFilter; place: string } | undefined => undefined,
    'filter',
  );
  private readonly filter = computed(() => {
    const kept = this.kept();
    return kept?.place === this.place() ? kept.filter : undefined;
  });
  /** The days that the filter began with move on with the clock. */
  private readonly from = shownDay({ ago: () => 30, first: () => this.filter()?.date1 ?? undefined });
  private readonly to = shownDay({ first: () => this.filter()?.date2 ?? undefined });
  readonly chosen = computed(() => {
    const filter = this.filter();
    return filter && { ...filter, date1: filter.date1 && this.from(), date2: filter.date2 && this.to() };
  });
  /** What the list is asked for. */
  readonly query = computed(() => ({
    tckt_sb_ctgry_id: this.filter()?.tckt_sb_ctgry_id ?? '',
    tckt_ctgry_id: this.filter()?.tckt_ctgry_id ?? '',
    dtFrom: this.chosen()?.date1 ?? '',
    dtTo: this.chosen()?.date2 ?? '',
  }));
  /** Filled while the filter narrows anything. */
  readonly icon = computed(() => {
    const { date1, date2, tckt_ctgry_id } = this.filter() ?? {};
    return date1 || date2 || tckt_ctgry_id?.length ? 'funnel' : 'funnel-outline';
  });

  /** `place`: whose tickets they are, where the user can choose others meanwhile. */
  constructor(
    private readonly settings: FilterSettings,
    private readonly changed: () => unknown,
    private readonly place = () => '',
  ) {
    effect(() => {
      if (!this.filter()) this.kept.set(undefined);
    });
  }

  /** Lets the user change it. */
  async change() {
    const filter = import('./grievance-filter.page').then((m) => m.GrievanceFilterPage);
    const chosen: GrievanceFilter | undefined = await this.modals.open(filter, {
      excludedTracks: this.chosen(),
      settings: this.settings,
    });
    if (!chosen) return;
    this.kept.set({ filter: chosen, place: this.place() });
    this.changed();
  }
}
