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
import { BLOCKS } from '@app/ui/blocks';
import { CountCard, CountCardComponent } from './count-card.component';
import { RoadsOf } from '@app/pages/roads/roads.records';
import { DrillDown, Figures } from './drill-down';

addIcons({ refresh, swapVertical });

/** Figures by town. A tap on a town shows its secretariats. */
@Component({
  selector: 'app-drill-down',
  imports: [BLOCKS, AreaFiguresComponent, CountCardComponent],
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

  readonly levels = input.required<DrillDown<Row, Data>>();

  protected readonly show = rememberedChoice<boolean | undefined>(() => undefined);
  protected readonly sorting = rememberedChoice(() => false);
  protected readonly figures = computed(() => this.figuresOf(this.levels()));

  private readonly area = viewChild.required<AreaFiguresComponent<Row, Figures<Row>>>('area');
  protected readonly listed = new Loadable<Town[]>([]);
  protected readonly towns = linkedSignal<readonly Town[] | undefined, readonly Town[]>({
    source: () => (this.levels().towns ? this.listed.value() : this.area().shown()?.towns),
    computation: (towns, before) => towns ?? before?.value ?? [],
  });
  /** The card with the totals, or dashes while they load. */
  protected readonly card = linkedSignal<Figures<Row> | undefined, CountCard | undefined>({
    source: () => this.area().shown(),
    computation: (shown, before) => {
      const card = before?.value;
      return shown
        ? shown.card
        : card && { ...card, figures: card.figures.map((it) => ({ ...it, value: '–' })) };
    },
  });

  protected loadTowns() {
    const { towns } = this.levels();
    // Let the app request the figures first: they are more urgent.
    if (towns) queueMicrotask(() => this.api.load(this.listed, towns, { post: {}, quiet: true }));
  }

  private figuresOf({ heading, rte, asks, read, opens }: DrillDown<Row, Data>) {
    const settings: AreaFigures<Row, Figures<Row>> = {
      heading,
      back: '/kostelvimrodi',
      request: ({ area: { ulb_id } }) => [
        rte,
        {
          post: { ulb_id, ...asks, show: this.show(), sorting: this.sorting() },
          convert: read,
          failed: 'The figures could not be loaded.',
          ms: 4000,
        },
      ],
      rows: ({ rows }) => rows,
      level: ({ ulb_id, ulb_nm }, shown) => ({
        number: '',
        columns: [
          [ulb_id ? 'Secretariat' : 'ULB', (row) => [row.ulb_nm, row.svm_nm].filter(Boolean).join(' -> ')],
          ...(shown?.columns ?? []),
        ],
        splitRow: shown?.parts,
        ...(ulb_id
          ? { screenOf: (svm) => [opens, { ulb: { ulb_id, ulb_nm }, svm } satisfies RoadsOf] }
          : { areaOf: ({ ulb_id, ulb_nm }) => ({ ulb_id, ulb_nm }) as Partial<Row> }),
      }),
    };
    return settings;
  }
}
