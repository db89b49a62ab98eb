import { Component, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PlantDetails, PlantRecord } from './plants.records';
import { weighing } from './weighing';

/** Enters a day's weights: first the plant is asked for. */
@Component({
  selector: 'app-wm-ulb-home',
  imports: [LoadStateComponent, PageComponent],
  template: `
    <app-page menu heading="Waste processing" (entered)="load()">
      <app-load-state [of]="plants" empty="No plants yet">
        <h2 class="app-heading">Choose the plant</h2>
        @for (plant of plants.value(); track plant.plnt_id) {
          <button type="button" class="app-row" (click)="weigh(plant)">
            <strong>{{ plant.plnt_nm }}</strong>
            <span>{{ plant.plnt_type_nm }}</span>
          </button>
        }
      </app-load-state>
    </app-page>
  `,
})
export class WmUlbHomeComponent {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);

  protected readonly plants = new Loaded<PlantRecord[]>([]);

  protected load() {
    return this.ask.load(this.plants, 'admin/app/wasteprocessing/plants/list', { ms: 4000 });
  }

  protected async weigh(plant: PlantRecord) {
    const rte = `admin/app//wasteprocessing/plant-details/${encodeURIComponent(plant.plnt_id)}`;
    const known = (await this.ask.get<PlantDetails[]>(rte, { cover: true, ms: 4000 }))?.at(0);
    const ulbs = known?.ulb_ftls;
    if (ulbs) await this.modals.open(RecordFormComponent, { of: weighing({ plant, ulbs, anyDay: true }) });
  }
}
