import {
  Component,
  WritableSignal,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { hasLevel } from '@app/providers/roles';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import {
  Screens,
  rememberedChoice,
  newlyOpenedRecord,
  openedRecord,
  screenOpeningDay,
} from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { currentDay, shownDay } from '@app/ui/shown-day';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { AreaFigures, AreaRequest, AreaQuery } from './area-figures';
import { Area } from './area.records';

/** An opened area, such as a town, with its search text and data. */
interface AreaView<Row, TableData, TotalsData> {
  area: Partial<Row>;
  search: WritableSignal<string>;
  tableData: Loadable<TableData | undefined>;
  totalsData: Loadable<TotalsData | undefined>;
}

/**
 * A screen with figures by area, such as by town, configured by an `AreaFigures` object. Projected content appears
 * above the table.
 */
@Component({
  selector: 'app-area-figures',
  imports: [UI_COMPONENTS],
  template: `
    <app-page
      [heading]="table().title ?? settings().heading"
      [menu]="settings().menu ?? false"
      [back]="settings().back ?? '/app/tabs/tickets'"
      [goUp]="areaViews().length > 1 ? goUp : undefined"
      [search]="table().columns.length ? currentView().search() : undefined"
      (searchChange)="currentView().search.set($event ?? '')"
      (entered)="enterCount.set(enterCount() + 1)"
    >
      <ng-content ngProjectAs="[end]" select="[end]" />
      <!-- A search hides the totals, but not while one of them is selected. -->
      @if (!currentView().search() || selectedTotal()) {
        @if (settings().totals; as totals) {
          <app-day-figures
            [heading]="totals.heading"
            [defaultDaysAgo]="settings().day?.daysAgo ?? 0"
            [max]="settings().day?.endsToday && today()"
            [resetsAtOnce]="settings().day?.resetsAtOnce"
            [loadable]="totals.request ? currentView().totalsData : currentView().tableData"
            [figures]="figures()"
            [(day)]="day"
            (confirmed)="reload('another day')"
            (refreshed)="reload('refresh')"
          />
        }
        <ng-content />
      }
      <!-- Each area gets a new table, because only new elements ignore the second of two quick taps. -->
      @for (view of [currentView()]; track view) {
        @if (table().columns.length) {
          <app-area-table
            [heading]="table().heading ?? ''"
            [parentName]="table().parentName ?? ''"
            [resetLabel]="areaViews().length > 1 ? (table().resetLabel ?? 'reset') : ''"
            [numberHeading]="table().numberHeading ?? 'Sno'"
            [columns]="table().columns"
            [figuresPerLine]="table().figuresPerLine"
            [splitRow]="table().splitRow"
            [loadable]="currentView().tableData"
            [rows]="visibleRows()"
            [search]="currentView().search()"
            [isLowestLevel]="!table().areaOf && !table().screenOf"
            (opened)="open($event)"
            (back)="returnToStart()"
          />
        }
      }
    </app-page>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class AreaFiguresComponent<Row extends object, TableData = readonly Row[], TotalsData = TableData> {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly openedRecord = openedRecord<unknown>();
  private readonly newlyOpenedRecord = newlyOpenedRecord<unknown>();

  readonly settings = input.required<AreaFigures<Row, TableData, TotalsData>>();

  /** Emits when the screen is entered, before the figures are loaded. */
  readonly entered = output();
  /** Emits after each request for the figures. Load less urgent data then. */
  readonly figuresRequested = output();

  private readonly startArea = computed((): Partial<Row> & Area => {
    const record = this.session.account();
    return this.settings().startArea?.(record) ?? ((record?.user.lctn ?? {}) as Partial<Row>);
  });
  /** If the screen opens with a town, officers of the state can go up to the whole state. */
  private readonly parentAreas = computed((): Partial<Row>[] =>
    this.startArea().ulb_id &&
    hasLevel('state', this.session.role()) &&
    this.settings().table({}, undefined).areaOf
      ? [this.settings().state ?? {}]
      : [],
  );
  /** The opened areas, such as the state and a town. The last one is shown. */
  protected readonly areaViews = rememberedChoice<readonly AreaView<Row, TableData, TotalsData>[]>(() =>
    [...this.parentAreas(), this.startArea()].map((area) => this.createView(area)),
  );
  protected readonly currentView = computed(() => this.areaViews().at(-1)!);
  readonly currentArea = computed(() => this.currentView().area);
  readonly loadable = computed(() => this.currentView().tableData);
  readonly tableData = computed(() => this.loadable().value());

  protected readonly today = currentDay();
  private readonly screenOpeningDay = screenOpeningDay();
  protected readonly day = shownDay({ daysAgo: () => this.settings().day?.daysAgo });

  protected readonly table = computed(() => this.settings().table(this.currentArea(), this.tableData()));
  readonly rows = computed(() => {
    const { rows, includes } = this.settings();
    const tableData = this.tableData();
    const all = (tableData && (rows?.(tableData) ?? (tableData as unknown as readonly Row[]))) || [];
    return includes ? all.filter(includes) : all;
  });

  private readonly totals = computed(() => {
    const { totals } = this.settings();
    const data = totals?.request
      ? this.currentView().totalsData.value()
      : (this.tableData() as TotalsData | undefined);
    return totals?.figures(data, this.currentArea()) ?? [];
  });
  /** Label of the selected total, such as "Visited". */
  protected readonly selectedTotal = rememberedChoice(() =>
    this.settings().totals?.initialSelection?.(this.openedRecord()),
  );
  protected readonly figures = computed(() =>
    this.totals().map(({ includes, ...figure }): Figure =>
      includes
        ? {
            ...figure,
            isSelected: figure.label === this.selectedTotal(),
            onTap: () => this.selectedTotal.set(figure.label),
          }
        : figure,
    ),
  );
  protected readonly visibleRows = computed(() => {
    const total = this.totals().find(({ label }) => label === this.selectedTotal());
    return total?.includes ? this.rows().filter(total.includes) : this.rows();
  });

  private readonly page = viewChild.required(PageComponent);
  protected readonly enterCount = signal(0);

  constructor() {
    effect(() => {
      if (this.enterCount()) untracked(() => this.enter());
    });
  }

  load() {
    const { request, totals } = this.settings();
    const view = this.currentView();
    const loadTotals = () =>
      totals?.request && this.loadInto(view.totalsData, totals.request(this.currentQuery()));
    if (!totals?.loadsLast) loadTotals();
    this.loadInto(view.tableData, request(this.currentQuery()));
    if (totals?.loadsLast) loadTotals();
    view.tableData.reload = () => this.load();
    this.figuresRequested.emit();
  }

  /** Shows an area that was selected outside the table. Default: the whole state. */
  showArea(area?: Area) {
    const state: Area = { ulb_id: '' };
    this.areaViews.set((area ? [state, area] : [state]).map((it) => this.createView(it as Partial<Row>)));
    this.load();
  }

  private enter() {
    this.entered.emit();
    const { tableData } = this.currentView();
    const figuresFromPreviousScreen = this.settings().figuresFromPreviousScreen?.(this.newlyOpenedRecord());
    if (figuresFromPreviousScreen && !tableData.requestKey && this.screenOpeningDay() === this.today())
      tableData.setData(figuresFromPreviousScreen);
    else this.load();
  }

  protected reload(trigger: AreaFigures<Row>['returnsToStartOn']) {
    if (this.settings().returnsToStartOn === trigger)
      this.areaViews.update((views) => views.slice(0, this.parentAreas().length + 1));
    this.load();
  }

  protected open(row: Row) {
    // Ignore a quick second tap on a row of the previous area.
    if (!this.rows().includes(row)) return;
    const { areaOf, screenOf } = this.table();
    if (screenOf) {
      this.screens.open(...screenOf(row, this.currentQuery()));
    } else if (areaOf) {
      this.areaViews.update((views) => [...views, this.createView(areaOf(row))]);
      this.page().scrollToTop();
      this.load();
    }
  }

  protected readonly goUp = () => {
    this.areaViews.update((views) => views.slice(0, -1));
    this.load();
  };

  protected returnToStart() {
    const { state } = this.settings();
    this.areaViews.update(([first]) => [state && !this.startArea().ulb_id ? this.createView(state) : first]);
    this.load();
  }

  private currentQuery(): AreaQuery<Row> {
    return { area: this.currentArea(), startArea: this.startArea(), day: this.day() };
  }

  private loadInto<T>(loadable: Loadable<T | undefined>, [rte, options]: AreaRequest<T>) {
    return this.api.load<T | undefined>(loadable, rte, { convert: (data) => data ?? ([] as T), ...options });
  }

  private createView(area: Partial<Row>): AreaView<Row, TableData, TotalsData> {
    return {
      area,
      search: signal(''),
      tableData: new Loadable<TableData | undefined>(undefined, this.settings().rows ? undefined : []),
      totalsData: new Loadable<TotalsData | undefined>(undefined),
    };
  }
}
