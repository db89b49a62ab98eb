import { Component, OnInit, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { onNewDay } from '@app/ui/shown-day';
import { DayCardsComponent } from './day-cards.component';
import { PlantDay, PlantRecord, UlbWaste } from './plants.records';

/** A modal with a plant's daily weights for one town. */
@Component({
  selector: 'app-ulb-history',
  imports: [UI_COMPONENTS, DayCardsComponent],
  template: `
    <app-page closeLabel="Cancel" [heading]="(ulb().ulb_nm ?? '–') + ' ' + ('History' | translate)">
      <app-load-state [loadable]="days">
        <app-day-cards [days]="days.value()" [plant]="plant()" />
      </app-load-state>
    </app-page>
  `,
})
export class UlbHistoryComponent implements OnInit {
  private readonly api = inject(Api);

  readonly plant = input.required<PlantRecord>();
  readonly ulb = input.required<UlbWaste>();

  protected readonly days = new Loadable<PlantDay[]>([]);

  constructor() {
    onNewDay(() => this.load());
  }

  ngOnInit() {
    this.load();
  }

  private load() {
    const post = { plnt_id: this.plant().plnt_id, ulb_id: this.ulb().ulb_id };
    return this.api.load(this.days, 'admin/app/wasteprocessing/details', { post, messageMs: 4000 });
  }
}
