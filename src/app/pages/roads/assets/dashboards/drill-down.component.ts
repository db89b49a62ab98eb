import { Component, computed, effect, inject, input, linkedSignal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { refresh, swapVertical } from 'ionicons/icons';
import { Ask } from '@app/providers/api-service/ask';
import { Session } from '@app/providers/api-service/session';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere } from '@app/providers/screens';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { SearchSelectComponent } from '@app/ui/search-select/search-select.component';
import { CountCardComponent } from './count-card.component';
import { PlaceRow, Town } from './dashboards.records';
import { DrillDown, Figures } from './drill-down';

addIcons({ refresh, swapVertical });

/** Figures by town; a town leads to its secretariats, and each of those to its own screen. */
@Component({
  selector: 'app-drill-down',
  imports: [
    AreaTableComponent,
    CountCardComponent,
    IonButton,
    IonCheckbox,
    IonIcon,
    LoadStateComponent,
    PageComponent,
    SearchSelectComponent,
  ],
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
      align-items: end;
    }
    .line > :first-child {
      flex: 1;
      min-width: 0;
    }
    ion-checkbox::part(label) {
      white-space: normal;
    }
  `,
})
export class DrillDownComponent<Row extends PlaceRow, Data> {
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);
  private readonly workplace = inject(Session).workplace;

  readonly of = input.required<DrillDown<Row, Data>>();
  /** How often it has come into sight: each time it is loaded. */
  readonly entered = input.required<number>();

  protected readonly search = chosenHere(() => '');
  /** The town whose secretariats are listed; without one the rows are towns. */
  protected readonly town = chosenHere<Town>(() => {
    const { ulb_id, ulb_nm } = this.workplace() ?? {};
    return { ulb_id, ulb_nm };
  });
  protected readonly show = chosenHere<boolean | undefined>(() => undefined);
  protected readonly sorting = chosenHere(() => false);

  protected readonly figures = new Loaded<Figures<Row> | undefined>(undefined);
  protected readonly columns = computed((): AreaColumn<Row>[] => [
    [
      this.town().ulb_id ? 'Secretariat' : 'ULB',
      ({ ulb_nm, svm_nm }) => [ulb_nm, svm_nm].filter(Boolean).join(' -> '),
    ],
    ...(this.figures.value()?.columns ?? []),
  ]);

  private readonly listed = new Loaded<Town[]>([]);
  /** Those that came last stay while others load. */
  protected readonly towns = linkedSignal<readonly Town[] | undefined, readonly Town[]>({
    source: () => (this.of().towns ? this.listed.value() : this.figures.value()?.towns),
    computation: (towns, before) => towns ?? before?.value ?? [],
  });

  constructor() {
    effect(() => {
      if (this.entered()) untracked(() => this.enter());
    });
  }

  protected load() {
    const { rte, asks, read } = this.of();
    const [ulb_id, show, sorting] = [this.town().ulb_id, this.show(), this.sorting()];
    return this.ask.load<Figures<Row> | undefined, Data>(this.figures, rte, {
      post: { ulb_id, ...asks, show, sorting },
      as: read,
      failed: 'The figures could not be loaded.',
      ms: 4000,
    });
  }

  protected open(row: Row) {
    // By the row itself: a quick second tap still meets the towns.
    if (!row.svm_id) return this.choose(row);
    const { opens, record } = this.of();
    return this.screens.open(opens, { ulb: this.town(), svm: row, ...record });
  }

  protected choose({ ulb_id, ulb_nm }: Town) {
    this.town.set({ ulb_id, ulb_nm });
    return this.load();
  }

  private enter() {
    const { towns } = this.of();
    if (towns) this.ask.load(this.listed, towns, { post: {} });
    this.load();
  }
}
