import { Component, computed, inject, linkedSignal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { isRole } from '@app/providers/roles';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { localDay, reverseDate } from '@app/providers/days';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { iconOf } from './plant-icons';
import { PlantProfileComponent } from './plant-profile.component';
import { plantRoute } from './own-plants.routes';
import { PlantDetails, UlbWaste } from './plants.records';
import { SwmHistoryComponent } from './swm-history.component';
import { UlbHistoryComponent } from './ulb-history.component';
import { WeighingComponent } from './weighing.component';
import { isLiquid, wasteLeftOrZero, sumWeights, formatWeight } from './weights';

/** A plant with today's weights. Its operator can enter them here. */
@Component({
  selector: 'app-wp-plant-home',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Waste Management" back="/wastemanagment/selectplant" (entered)="load()">
      @if (plant(); as openedPlant) {
        <app-label-rows [rows]="about()" />
        <div class="ways">
          @if (isOperator()) {
            <ion-button fill="outline" [disabled]="!latestPlant()" (click)="edit()"
              >Click here to update Plant Details.</ion-button
            >
          }
          <ion-button fill="outline" [disabled]="!latestPlant()" (click)="showHistory()"
            >Click here to check history</ion-button
          >
        </div>
        <h2 class="app-heading">
          <ion-icon [name]="iconOf(openedPlant)" aria-hidden="true" />
          {{ isLiquid(openedPlant) ? 'Liquid Waste Management' : openedPlant.wste_typ_nm }}
        </h2>
        <app-load-note [loadable]="details" />
        <app-figure-cards [figures]="figures()" [isLoading]="details.isLoading()" />
        <app-area-table
          [loadable]="details"
          [rows]="ulbs()"
          [columns]="columns()"
          [numberHeading]="isLiquid(openedPlant) ? 'Sno' : 'S.No'"
          [isLowestLevel]="isLiquid(openedPlant)"
          (opened)="showUlbHistory($event)"
        />
        @if (latestPlant() && !ulbs().length) {
          <p class="app-error">No ULBs are attached to this Processing plant</p>
        }
        <div class="ways">
          <ion-button fill="outline" [disabled]="!latestPlant()" (click)="showProfile()"
            >Plant Profile</ion-button
          >
        </div>
      } @else {
        <app-empty-state text="Choose a plant from the list." />
      }
      @if (isOperator() && ulbs().length) {
        <ion-footer>
          <ion-button class="app-next" expand="block" (click)="enterWeights()"
            >Click here to update today's data</ion-button
          >
        </ion-footer>
      }
    </app-page>
  `,
  styles: `
    app-figure-cards {
      margin: 0 16px 12px;
    }
    h2 ion-icon {
      vertical-align: -3px;
    }
    .ways {
      display: grid;
      gap: 8px;
      padding: 16px;
    }
  `,
})
export default class WpPlantHomeComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly role = inject(Session).role;

  protected readonly plant = openedRecord<'/wastemanagment/plant-home'>();
  protected readonly details = new Loadable<PlantDetails[]>([]);
  protected readonly latestPlant = computed(() => this.details.value().at(0));
  protected readonly ulbs = computed(() => this.latestPlant()?.ulb_ftls ?? []);
  protected readonly isOperator = computed(() => isRole('plantOperator', this.role()));
  protected readonly isLiquid = isLiquid;
  protected readonly iconOf = iconOf;

  private readonly lastEntryDay = linkedSignal(computed(() => this.plant()?.gntd_dt));
  protected readonly about = computed((): LabelRow[] => {
    const plant = this.plant()!;
    const capacity = sameId(plant.plnt_type_id, 11) ? ` (${plant.cpcty_ct || 0}) MT's` : '';
    return [
      ['Type', plant.plnt_type_nm],
      ['Plant', plant.plnt_nm + capacity],
      ['Last Updated', this.lastEntryDay() || 'No Entries'],
    ];
  });
  protected readonly figures = computed((): Figure[] => {
    const weights = this.latestPlant() && sumWeights(this.ulbs());
    const figure = (label: string, key: 'received' | 'processed' | 'left') => ({
      label,
      value: weights && formatWeight(weights[key], this.plant()),
    });
    if (isLiquid(this.plant()))
      return [
        { label: 'Assigned ULBs', value: weights && this.ulbs().length },
        figure('Processed Today', 'processed'),
      ];
    return [
      figure('Total Received', 'received'),
      figure('Total Processed', 'processed'),
      figure('Remaining', 'left'),
    ];
  });
  protected readonly columns = computed((): AreaColumn<UlbWaste>[] =>
    isLiquid(this.plant())
      ? [
          ['ULB', 'ulb_nm'],
          ['Treated', ({ tdy_prcsnd_wt_ct }) => formatWeight(tdy_prcsnd_wt_ct, this.plant())],
        ]
      : [
          ['ULB', 'ulb_nm'],
          ['Received', 'tdy_gnrtd_wt_ct'],
          ['Processed', 'tdy_prcsnd_wt_ct'],
          ['Balance', ({ unprcsd_wt }) => wasteLeftOrZero(unprcsd_wt)],
        ],
  );

  protected load() {
    const plant = this.plant();
    return plant && this.api.load(this.details, plantRoute(plant.plnt_id), { messageMs: 4000 });
  }

  protected async enterWeights() {
    const plant = { ...this.plant()!, ...this.latestPlant(), wste_typ_id: this.plant()!.wste_typ_id };
    if (await this.modals.open(WeighingComponent, { plant, ulbs: this.ulbs() }))
      this.lastEntryDay.set(reverseDate(localDay()));
    await this.load();
  }

  protected showHistory() {
    return this.modals.open(SwmHistoryComponent, { plant: this.latestPlant() });
  }

  protected showProfile() {
    return this.modals.open(PlantProfileComponent, { plant: this.latestPlant() });
  }

  protected showUlbHistory(ulb: UlbWaste) {
    return this.modals.open(UlbHistoryComponent, { plant: this.plant(), ulb });
  }

  protected edit() {
    return this.screens.open('/wastemanagment/addnewplant', this.latestPlant());
  }
}
