import { Component, OnInit, computed, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { MONTHS } from '@app/providers/days';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ChartSeries } from '@app/ui/chart-box/chart-box.component';
import { weightsByMonth } from './months';
import { PlantDetails } from './plants.records';
import { isLiquid } from './weights';

/** A modal with a chart of the waste that a plant has processed each month. */
@Component({
  selector: 'app-swm-history',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="HISTORY">
      <p>All entries need to be in {{ isLiquid(plant()) ? 'MLD' : 'Metric Tons' }}.</p>
      <app-load-state [loadable]="monthlyWeights">
        <app-chart-box kind="line" [height]="400" [labels]="months" [series]="series()" />
      </app-load-state>
    </app-page>
  `,
  styles: `
    p {
      margin: 16px;
    }
  `,
})
export class SwmHistoryComponent implements OnInit {
  private readonly api = inject(Api);

  readonly plant = input.required<PlantDetails>();

  protected readonly isLiquid = isLiquid;
  protected readonly months = MONTHS;
  protected readonly monthlyWeights = new Loadable<{ mnth_nm: string; prcsnd_wt: number | null }[]>([]);
  protected readonly series = computed((): ChartSeries[] => [
    { label: 'Waste Processed', values: weightsByMonth(this.monthlyWeights.value()), colour: 'success' },
  ]);

  ngOnInit() {
    const rte = route`admin/app/wasteprocessing/yearHistory/${this.plant().plnt_id}`;
    return this.api.load(this.monthlyWeights, rte, { messageMs: 4000 });
  }
}
