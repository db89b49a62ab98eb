import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { searchRows } from '@app/ui/search-rows';
import { PlantRecord, WasteTypeWeights } from './plants.records';
import { isLiquid, wasteLeftOrZero } from './weights';

/** The plants, with today's weights of each kind of waste. */
@Component({
  selector: 'app-tab-plants',
  imports: [UI_COMPONENTS],
  template: `
    <app-page
      [heading]="isHome ? 'Processing Plant' : 'Select Processing Plant'"
      back="/app/tabs/tickets"
      [menu]="isHome"
      [search]="isHome ? undefined : search()"
      (searchChange)="search.set($event ?? '')"
      (entered)="load()"
    >
      <app-load-state [loadable]="plants" [visibleRows]="visiblePlants()" empty="No plants yet">
        <button
          *appVirtualFor="let plant of visiblePlants(); track 'plnt_id'; height: 160"
          type="button"
          class="app-row"
          (click)="screens.open('/app/tabs/wasteprocessing', plant)"
        >
          <strong>{{ plant.ulb_nm || plant.plnt_nm }}</strong>
          @for (option of plant.options; track option.wste_typ_nm) {
            <span>{{ option.wste_typ_nm }}</span>
            <app-figure-cards [figures]="figuresOf(option, plant)" />
          }
        </button>
      </app-load-state>
    </app-page>
  `,
})
export default class TabPlantsComponent {
  private readonly api = inject(Api);
  protected readonly screens = inject(Screens);
  protected readonly isHome = inject(ActivatedRoute).routeConfig?.path === 'plant-home';

  protected readonly plants = new Loadable<PlantRecord[]>([]);
  protected readonly search = signal('');
  protected readonly visiblePlants = computed(() =>
    searchRows(this.plants.value(), this.search(), ({ ulb_nm, plnt_nm, options }) => [
      ulb_nm || plnt_nm,
      ...(options ?? []).map((it) => it.wste_typ_nm),
    ]),
  );

  protected load() {
    return this.api.load(this.plants, 'admin/app/wasteprocessing/plants/list', { messageMs: 4000 });
  }

  protected figuresOf({ gnrtd_wt, prcsnd_wt, unprcsd_wt }: WasteTypeWeights, plant: PlantRecord): Figure[] {
    const unit = `(In ${isLiquid(plant) ? 'MLD' : 'Tons'})`;
    return [
      { label: `Generated Today\n${unit}`, value: gnrtd_wt || 0, tone: 'danger' },
      { label: `Processed Today\n${unit}`, value: prcsnd_wt || 0, tone: 'success' },
      { label: `Left over Unprocessed\n${unit}`, value: wasteLeftOrZero(unprcsd_wt), tone: 'secondary' },
    ];
  }
}
