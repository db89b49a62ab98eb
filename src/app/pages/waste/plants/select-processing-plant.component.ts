import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { isRole } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { ownPlantsRoute } from './own-plants.routes';
import { PlantRecord } from './plants.records';
import { isLiquid, wasteLeftOrZero, sumWeights, formatWeight } from './weights';

const addTodaysWeights = (plant: PlantRecord): PlantRecord => {
  const firstOption = plant.options?.at(0);
  return firstOption
    ? {
        ...plant,
        tdy_gnrtd_wt_ct: firstOption.gnrtd_wt,
        tdy_prcsnd_wt_ct: firstOption.prcsnd_wt,
        unprcsd_wt: firstOption.unprcsd_wt,
      }
    : plant;
};

/** Processing plants with today's weights. */
@Component({
  selector: 'app-select-processing-plant',
  imports: [UI_COMPONENTS],
  template: `
    <app-page
      heading="Processing Plant(s)"
      [subheading]="userAndTownText()"
      [menu]="!type()"
      [back]="type() ? '/wastemanagment/state-home' : undefined"
      [(search)]="search"
      (entered)="load()"
    >
      <p><app-clock format="clockInFigures" /></p>
      <h2 class="app-heading">{{ typeName() || 'Plant' }}</h2>
      <app-load-note [loadable]="plants" />
      <app-figure-cards [figures]="totals()" />
      <app-area-table
        [loadable]="plants"
        [rows]="plants.value()"
        [columns]="columns()"
        [numberHeading]="hasOnlyLiquidPlants() ? 'Sno' : 'S.No'"
        [search]="search()"
        (opened)="screens.open('/wastemanagment/plant-home', $event)"
      />
    </app-page>
  `,
  styles: `
    p {
      margin: 8px 16px 0;
    }
    app-figure-cards {
      margin: 0 16px 12px;
    }
  `,
})
export default class SelectProcessingPlantComponent {
  private readonly api = inject(Api);
  private readonly session = inject(Session);
  protected readonly screens = inject(Screens);

  /** The type of plant that the user has chosen on the state's home screen. */
  private readonly selectedType = openedRecord<'/wastemanagment/selectplant'>();
  private readonly isOperator = computed(() => isRole('plantOperator', this.session.role()));
  protected readonly type = computed(() => (this.isOperator() ? undefined : this.selectedType()?.hndlr_tx));

  protected readonly plants = new Loadable<PlantRecord[]>([]);
  protected readonly search = signal('');
  private readonly firstPlant = computed(() => this.plants.value().at(0));
  protected readonly typeName = computed(() =>
    this.isOperator() || this.type() ? this.firstPlant()?.plnt_type_nm : undefined,
  );
  private readonly liquidPlants = computed(() => this.plants.value().filter(isLiquid));
  protected readonly hasOnlyLiquidPlants = computed(
    () => this.liquidPlants().length > 0 && this.liquidPlants().length === this.plants.value().length,
  );
  private readonly hasSolidAndLiquid = computed(
    () => this.liquidPlants().length > 0 && !this.hasOnlyLiquidPlants(),
  );
  protected readonly userAndTownText = computed(() =>
    [this.session.user()?.fst_nm, this.session.workplace()?.ulb_nm].filter(Boolean).join(', '),
  );

  protected readonly totals = computed((): Figure[] => {
    const rows = this.plants.value();
    if (!rows.length) return [];
    if (this.hasOnlyLiquidPlants())
      return [
        { label: `Total ${this.typeName() ?? ''}`, value: rows.length },
        { label: 'Total Quantity Treated', value: formatWeight(sumWeights(rows).processed, rows[0]) },
      ];
    const solidTotals = sumWeights(rows.filter((plant) => !isLiquid(plant)));
    const liquidTotals = sumWeights(this.liquidPlants());
    const figure = (label: string, key: keyof typeof solidTotals): Figure => ({
      label,
      value: formatWeight(solidTotals[key]),
      note: this.hasSolidAndLiquid() ? formatWeight(liquidTotals[key], this.liquidPlants()[0]) : undefined,
    });
    return [
      figure(this.type() === 'dumpsites' ? 'Quantity at Dumpsite' : 'Quantity received', 'received'),
      figure('Treated', 'processed'),
      figure('Balance', 'left'),
    ];
  });
  protected readonly columns = computed((): AreaColumn<PlantRecord>[] => {
    const withUnit = (weight: number | undefined, { wste_unt_nm }: PlantRecord) =>
      `${weight || 0} ${wste_unt_nm ?? ''}`.trim();
    const weight = (key: 'cpcty_ct' | 'tdy_gnrtd_wt_ct' | 'tdy_prcsnd_wt_ct') => {
      return (plant: PlantRecord) => withUnit(plant[key], plant);
    };
    if (this.hasOnlyLiquidPlants())
      return [
        [this.typeName() || 'Plant', 'plnt_nm'],
        ['Treatment Capacity', weight('cpcty_ct')],
        ['Processed', weight('tdy_prcsnd_wt_ct')],
      ];
    return [
      ['Name of the Plant', 'plnt_nm'],
      ['Quantity received', weight('tdy_gnrtd_wt_ct')],
      ['Treated', weight('tdy_prcsnd_wt_ct')],
      ['Balance', (plant) => withUnit(wasteLeftOrZero(plant.unprcsd_wt), plant)],
    ];
  });

  protected load() {
    return this.api.load<PlantRecord[]>(this.plants, this.route(), {
      messageMs: 4000,
      convert: (rows) =>
        (rows ?? [])
          .map(addTodaysWeights)
          .filter(({ cnstrctn_in }) => this.type() !== 'stp' || sameId(cnstrctn_in, 0)),
    });
  }

  private route(): string {
    const type = this.type();
    return type ? route`admin/app/wasteprocessing/plant-list/${type}` : ownPlantsRoute(this.session);
  }
}
