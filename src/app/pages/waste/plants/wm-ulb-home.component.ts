import { Component, computed, effect, inject, linkedSignal, untracked, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { localDay } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { currentDay, onNewDay } from '@app/ui/shown-day';
import { OptionsByKey, Field, Values } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { Modals } from '@app/ui/page/modals';
import { ownPlantsRoute } from './own-plants.routes';
import { PlantRecord, UlbWaste } from './plants.records';
import { WeighingComponent } from './weighing.component';

const createFields = (latest: string): Field[] => [
  { key: 'plnt_id', label: 'Processing Plant', kind: 'choice', required: 'Choose the plant' },
  {
    key: 'ulb_id',
    label: 'Select ULB',
    kind: 'choice',
    required: 'Please select ulb',
    isVisible: ({ plnt_id }) => !!plnt_id,
  },
  {
    key: 'date',
    label: 'Select Date',
    kind: 'date',
    earliest: localDay(365),
    latest,
    defaultDay: latest,
    confirmsAtOnce: true,
    required: 'Select Date',
  },
];

/** Asks for a plant, a town and a day, and opens the form for their weights. */
@Component({
  selector: 'app-wm-ulb-home',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="Waste processing" (entered)="load()">
      <app-load-state [loadable]="plants" empty="No plants yet">
        <app-fields
          [fields]="fields()"
          [optionsByKey]="optionsByKey()"
          [loadableOf]="loadableOf"
          [(values)]="selectedValues"
        />
      </app-load-state>
      @if (plants.value().length) {
        <ion-footer>
          <ion-button class="app-next" expand="block" (click)="enterWeights()">Enter the weights</ion-button>
        </ion-footer>
      }
    </app-page>
  `,
})
export default class WmUlbHomeComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);

  private readonly today = currentDay();
  protected readonly fields = computed(() => createFields(this.today()));
  protected readonly plants = new Loadable<PlantRecord[]>([]);
  private readonly ulbs = new Loadable<UlbWaste[]>([]);
  protected readonly optionsByKey = computed((): OptionsByKey => ({
    plnt_id: this.plants.value().map(({ plnt_id, plnt_nm }) => ({ id: plnt_id, name: plnt_nm })),
    ulb_id: this.ulbs.value().map(({ ulb_id, ulb_nm }) => ({ id: ulb_id, name: ulb_nm })),
  }));
  protected readonly loadableOf = (field: string) => (field === 'ulb_id' ? this.ulbs : this.plants);
  protected readonly selectedValues = linkedSignal<PlantRecord[], Values>({
    source: this.plants.value,
    computation: (plants, previous) => ({
      date: localDay(),
      ...previous?.value,
      plnt_id: previous?.value['plnt_id'] || (plants.length === 1 ? plants[0].plnt_id : ''),
    }),
  });
  private readonly plnt_id = computed(() => this.selectedValues()['plnt_id']);
  private readonly form = viewChild(FieldsComponent);

  constructor() {
    let day = localDay();
    onNewDay(() => {
      const { date } = this.selectedValues();
      if (date === day) this.selectedValues.update((values) => ({ ...values, date: localDay() }));
      day = localDay();
    });
    effect(() => {
      const plnt_id = this.plnt_id();
      if (plnt_id) untracked(() => this.loadUlbs(plnt_id));
    });
  }

  protected load() {
    return this.api.load(this.plants, ownPlantsRoute(this.session), { messageMs: 4000 });
  }

  private loadUlbs(plnt_id: unknown) {
    this.selectedValues.update((values) => ({ ...values, ulb_id: '' }));
    return this.api.load(this.ulbs, 'admin/app/wasteprocessing/ulbLst', {
      post: { plnt_id },
      messageMs: 4000,
    });
  }

  protected async enterWeights() {
    const completeValues = this.form()?.complete();
    const plant = this.plants.value().find(({ plnt_id }) => sameId(plnt_id, completeValues?.['plnt_id']));
    const ulb = this.ulbs.value().find(({ ulb_id }) => sameId(ulb_id, completeValues?.['ulb_id']));
    if (plant && ulb)
      await this.modals.open(WeighingComponent, {
        plant,
        ulbs: [ulb],
        selectedDate: String(completeValues!['date']),
      });
  }
}
