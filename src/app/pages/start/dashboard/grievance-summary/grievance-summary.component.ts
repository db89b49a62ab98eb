import { Component, computed, inject, input, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronDown from '@icons/chevron-down.svg';
import chevronUp from '@icons/chevron-up.svg';
import documentText from '@icons/document-text.svg';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ChartSeries } from '@app/ui/chart-box/chart-box.component';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { formatNumber, sum } from '@app/ui/sums';
import { CardNavigator } from '../card-navigator';
import type { GrievanceTile } from '../work-dashboard.records';

addIcons({ chevronDown, chevronUp, documentText });

type CountField = Exclude<keyof GrievanceTile, 'tckt_srce_id' | 'tckt_srce_nm'>;

/** A card with the grievances of the last 30 days, in total and by source. */
@Component({
  selector: 'app-grievance-summary',
  imports: [UI_COMPONENTS],
  templateUrl: './grievance-summary.component.html',
  styleUrl: './grievance-summary.component.css',
})
export class GrievanceSummaryComponent {
  protected readonly cardNavigator = inject(CardNavigator);
  protected readonly currentSecretariat = inject(CurrentSecretariat);

  readonly grievancesBySource = input.required<Loadable<GrievanceTile[]>>();
  /** Whether to draw the chart yet. Its library loads slowly, so more urgent figures come first. */
  readonly showsChart = input(true);

  protected readonly showSourceList = signal(false);
  /** If empty, all sources are counted. */
  protected readonly selectedSourceIds = signal<number[]>([]);

  private readonly totals = computed(() => {
    const selectedIds = this.selectedSourceIds();
    const countedTiles = this.grievancesBySource()
      .value()
      .filter(({ tckt_srce_id }) => !selectedIds.length || selectedIds.includes(tckt_srce_id));
    const total = (field: CountField) => sum(countedTiles.map((tile) => tile[field]));
    const open = total('inprgrs');
    const closed = total('clsd');
    const openBreached = total('opn_sla_tkt_ct');
    const breached = openBreached + total('cls_sla_tkt_ct');
    return { all: total('rcvd'), open, closed, openBreached, breached, within: open + closed - breached };
  });
  protected readonly totalText = computed(() => formatNumber(this.totals().all));

  protected readonly figures = computed((): Figure[] => {
    const { open, closed, within, breached, openBreached } = this.totals();
    const stillOpen = this.grievancesBySource().isLoading() ? '–' : openBreached;
    return [
      { label: 'Open', value: formatNumber(open), tone: 'warning' },
      { label: 'Closed', value: formatNumber(closed), tone: 'success' },
      { label: 'Within SLA', value: formatNumber(within), tone: 'secondary' },
      { label: `SLA Breached\n(${stillOpen} open)`, value: formatNumber(breached), tone: 'danger' },
    ];
  });

  protected readonly chartSeries = computed((): ChartSeries[] => {
    const { open, closed, within, breached } = this.totals();
    return [
      {
        label: 'SLA Status',
        sliceNames: ['Within SLA', 'SLA Breached'],
        values: [within, breached],
        colour: ['secondary', 'danger'],
        weight: 1.5,
      },
      {
        label: 'Status',
        sliceNames: ['Open', 'Closed'],
        values: [open, closed],
        colour: ['warning', 'success'],
      },
    ];
  });

  protected toggleSourceSelection(id: number) {
    this.selectedSourceIds.update((selectedIds) =>
      selectedIds.includes(id) ? selectedIds.filter((it) => it !== id) : [...selectedIds, id],
    );
  }

  protected figuresOf(tile: GrievanceTile): Figure[] {
    return [
      { label: 'Total', value: tile.rcvd },
      { label: 'Open', value: tile.inprgrs },
      { label: 'Closed', value: tile.clsd },
      {
        label: 'SLA Breached',
        value: tile.sla_tkt_ct || 0,
        tone: Number(tile.sla_tkt_ct) ? 'danger' : undefined,
      },
    ];
  }
}
