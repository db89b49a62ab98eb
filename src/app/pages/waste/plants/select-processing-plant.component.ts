import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { isRole } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { ownPlants } from './own-plants';
import { PlantRecord } from './plants.records';
import { isLiquid, lying, together, written } from './weights';

const withFigures = (plant: PlantRecord): PlantRecord => {
  const first = plant.options?.at(0);
  return first
    ? {
        ...plant,
        tdy_gnrtd_wt_ct: first.gnrtd_wt,
        tdy_prcsnd_wt_ct: first.prcsnd_wt,
        unprcsd_wt: first.unprcsd_wt,
      }
    : plant;
};

/** Processing plants with today's weights. */
@Component({
  selector: 'app-select-processing-plant',
  imports: [BLOCKS],
  template: `
    <app-page
      heading="Processing Plant(s)"
      [subheading]="place()"
      [menu]="!type()"
      [back]="type() ? '/wastemanagment/state-home' : undefined"
      [(search)]="search"
      (entered)="load()"
    >
      <p><app-clock form="clockInFigures" /></p>
      <h2 class="app-heading">{{ kind() || 'Plant' }}</h2>
      <app-load-note [loadable]="plants" />
      <app-figure-cards [figures]="totals()" />
      <app-area-table
        [loadable]="plants"
        [rows]="plants.value()"
        [columns]="columns()"
        [number]="isAllLiquid() ? 'Sno' : 'S.No'"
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
  private readonly chosen = openedRecord<'/wastemanagment/selectplant'>();
  private readonly isOperator = computed(() => isRole('plantOperator', this.session.role()));
  protected readonly type = computed(() => (this.isOperator() ? undefined : this.chosen()?.hndlr_tx));

  protected readonly plants = new Loadable<PlantRecord[]>([]);
  protected readonly search = signal('');
  private readonly first = computed(() => this.plants.value().at(0));
  protected readonly kind = computed(() =>
    this.isOperator() || this.type() ? this.first()?.plnt_type_nm : undefined,
  );
  private readonly liquid = computed(() => this.plants.value().filter(isLiquid));
  protected readonly isAllLiquid = computed(
    () => this.liquid().length > 0 && this.liquid().length === this.plants.value().length,
  );
  private readonly isMixed = computed(() => this.liquid().length > 0 && !this.isAllLiquid());
  protected readonly place = computed(() =>
    [this.session.user()?.fst_nm, this.session.workplace()?.ulb_nm].filter(Boolean).join(', '),
  );

  protected readonly totals = computed((): Figure[] => {
    const rows = this.plants.value();
    if (!rows.length) return [];
    if (this.isAllLiquid())
      return [
        { label: `Total ${this.kind() ?? ''}`, value: rows.length },
        { label: 'Total Quantity Treated', value: written(together(rows).processed, rows[0]) },
      ];
    const solid = together(rows.filter((plant) => !isLiquid(plant)));
    const liquid = together(this.liquid());
    const figure = (label: string, key: keyof typeof solid): Figure => ({
      label,
      value: written(solid[key]),
      note: this.isMixed() ? written(liquid[key], this.liquid()[0]) : undefined,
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
    if (this.isAllLiquid())
      return [
        [this.kind() || 'Plant', 'plnt_nm'],
        ['Treatment Capacity', weight('cpcty_ct')],
        ['Processed', weight('tdy_prcsnd_wt_ct')],
      ];
    return [
      ['Name of the Plant', 'plnt_nm'],
      ['Quantity received', weight('tdy_gnrtd_wt_ct')],
      ['Treated', weight('tdy_prcsnd_wt_ct')],
      ['Balance', (plant) => withUnit(lying(plant.unprcsd_wt), plant)],
    ];
  });

  protected load() {
    return this.api.load<PlantRecord[]>(this.plants, this.route(), {
      ms: 4000,
      convert: (rows) =>
        (rows ?? [])
          .map(withFigures)
          .filter(({ cnstrctn_in }) => this.type() !== 'stp' || sameId(cnstrctn_in, 0)),
    });
  }

  private route(): string {
    const type = this.type();
    return type ? route`admin/app/wasteprocessing/plant-list/${type}` : ownPlants(this.session);
  }
}
