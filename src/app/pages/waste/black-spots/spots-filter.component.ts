import { Component, inject, input, linkedSignal } from '@angular/core';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { SpotCategory, SpotRoad } from './black-spots.records';

export interface SpotsFilter {
  roads: readonly SpotRoad[];
  categories: readonly SpotCategory[];
}

export const NO_FILTER: SpotsFilter = { roads: [], categories: [] };

@Component({
  selector: 'app-spots-filter',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Filter Blackspots">
      <div class="app-form">
        <app-search-select-many
          label="Select Road"
          idKey="rd_id"
          nameKey="rd_nm"
          [options]="roads().value()"
          [loadable]="roads()"
          [(value)]="selectedRoads"
        />
        <app-search-select-many
          label="Select Category"
          idKey="blck_spt_ctgry_id"
          nameKey="blck_spt_ctgry_nm"
          [options]="categories().value()"
          [loadable]="categories()"
          [(value)]="selectedCategories"
        />
        @if (filter().roads.length || filter().categories.length) {
          <ion-button fill="outline" (click)="close(noFilter)">clear</ion-button>
        }
      </div>
      <ion-footer>
        <ion-button
          class="app-next"
          expand="block"
          (click)="close({ roads: selectedRoads(), categories: selectedCategories() })"
        >
          Filter
        </ion-button>
      </ion-footer>
    </app-page>
  `,
})
export class SpotsFilterComponent {
  private readonly modals = inject(Modals);

  readonly roads = input.required<Loadable<SpotRoad[]>>();
  readonly categories = input.required<Loadable<SpotCategory[]>>();
  readonly filter = input(NO_FILTER);

  protected readonly noFilter = NO_FILTER;
  protected readonly selectedRoads = linkedSignal(() => this.filter().roads);
  protected readonly selectedCategories = linkedSignal(() => this.filter().categories);

  protected close(filter: SpotsFilter) {
    return this.modals.close(filter);
  }
}
