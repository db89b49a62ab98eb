import { Component, computed, inject, input, linkedSignal, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import swapVertical from '@icons/swap-vertical.svg';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { rememberedChoice } from '@app/providers/screens/screens';
import { Area, Town } from '@app/town/area-figures/area.records';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { CountCard, CountCardComponent } from './count-card.component';
import { RoadArea } from '@app/pages/roads/roads.records';
import { DrillDownSettings, DrillDownFigures } from './drill-down';

addIcons({ refresh, swapVertical });

/** Figures by town. A tap on a town shows its secretariats. */
@Component({
  selector: 'app-drill-down',
  imports: [UI_COMPONENTS, AreaFiguresComponent, CountCardComponent],
  templateUrl: './drill-down.component.html',
  styles: `
    :host {
      display: contents;
    }
    .line {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 8px 16px;
    }
    .town {
      flex-wrap: wrap;
      align-items: end;
    }
    .line > :first-child {
      flex: 1 1 calc(8rem * var(--app-zoom));
      min-width: 0;
    }
    ion-checkbox::part(label) {
      white-space: normal;
    }
  `,
})
export class DrillDownComponent<Row extends Area, Data> {
  private readonly api = inject(Api);

  readonly settings = input.required<DrillDownSettings<Row, Data>>();

  protected readonly hidesEmptyAreas = rememberedChoice<boolean | undefined>(() => undefined);
  protected readonly isSorted = rememberedChoice(() => false);
  protected readonly areaSettings = computed(() => this.createAreaSettings(this.settings()));

  private readonly areaFigures =
    viewChild.required<AreaFiguresComponent<Row, DrillDownFigures<Row>>>('areaFigures');
  protected readonly townList = new Loadable<Town[]>([]);
  protected readonly towns = linkedSignal<readonly Town[] | undefined, readonly Town[]>({
    source: () =>
      this.settings().townsRoute ? this.townList.value() : this.areaFigures().tableData()?.towns,
    computation: (towns, before) => towns ?? before?.value ?? [],
  });
  /** The card with the totals, or dashes while they load. */
  protected readonly card = linkedSignal<DrillDownFigures<Row> | undefined, CountCard | undefined>({
    source: () => this.areaFigures().tableData(),
    computation: (shown, before) => {
      const card = before?.value;
      return shown
        ? shown.card
        : card && { ...card, figures: card.figures.map((it) => ({ ...it, value: '–' })) };
    },
  });

  protected loadTowns() {
    const { townsRoute } = this.settings();
    // Let the app request the figures first: they are more urgent.
    if (townsRoute) queueMicrotask(() => this.api.load(this.townList, townsRoute, { post: {}, quiet: true }));
  }

  private createAreaSettings({
    heading,
    rte,
    requestValues,
    convert,
    secretariatAddress,
  }: DrillDownSettings<Row, Data>) {
    const settings: AreaFigures<Row, DrillDownFigures<Row>> = {
      heading,
      back: '/kostelvimrodi',
      request: ({ area: { ulb_id } }) => [
        rte,
        {
          post: { ulb_id, ...requestValues, show: this.hidesEmptyAreas(), sorting: this.isSorted() },
          convert,
          failed: 'The figures could not be loaded.',
          messageMs: 4000,
        },
      ],
      rows: ({ rows }) => rows,
      table: ({ ulb_id, ulb_nm }, shown) => ({
        numberHeading: '',
        columns: [
          [ulb_id ? 'Secretariat' : 'ULB', (row) => [row.ulb_nm, row.svm_nm].filter(Boolean).join(' -> ')],
          ...(shown?.columns ?? []),
        ],
        splitRow: shown?.splitRow,
        ...(ulb_id
          ? { screenOf: (svm) => [secretariatAddress, { ulb: { ulb_id, ulb_nm }, svm } satisfies RoadArea] }
          : { areaOf: ({ ulb_id, ulb_nm }) => ({ ulb_id, ulb_nm }) as Partial<Row> }),
      }),
    };
    return settings;
  }
}
