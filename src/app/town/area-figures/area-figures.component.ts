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
import { isAt } from '@app/providers/roles';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import {
  Screens,
  rememberedChoice,
  newlyOpenedRecord,
  openedRecord,
  openingDay,
} from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { currentDay, shownDay } from '@app/ui/shown-day';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { AreaFigures, AreaRequest, AreaQuery } from './area-figures';
import { Area } from './area.records';

/** An opened area, such as a town, with its search text and data. */
interface Step<Row, Shown, Sums> {
  place: Partial<Row>;
  search: WritableSignal<string>;
  shown: Loadable<Shown | undefined>;
  sums: Loadable<Sums | undefined>;
}

/**
 * A screen with figures by area, such as by town, configured by an `AreaFigures` object. Projected content appears
 * above the table.
 */
@Component({
  selector: 'app-area-figures',
  imports: [BLOCKS],
  template: `
    <app-page
      [heading]="level().title ?? settings().heading"
      [menu]="settings().menu ?? false"
      [back]="settings().back ?? '/app/tabs/tickets'"
      [goUp]="way().length > 1 ? up : undefined"
      [search]="level().columns.length ? step().search() : undefined"
      (searchChange)="step().search.set($event ?? '')"
      (entered)="entries.set(entries() + 1)"
    >
      <ng-content ngProjectAs="[end]" select="[end]" />
      <!-- A search hides the totals, but not while one of them is selected. -->
      @if (!step().search() || chosen()) {
        @if (settings().totals; as sums) {
          <app-day-figures
            [heading]="sums.heading"
            [daysAgo]="settings().day?.daysAgo ?? 0"
            [max]="settings().day?.endsToday && today()"
            [resetsAtOnce]="settings().day?.resetsAtOnce"
            [loadable]="sums.request ? step().sums : step().shown"
            [figures]="figures()"
            [(day)]="day"
            (confirmed)="renew('another day')"
            (refreshed)="renew('refresh')"
          />
        }
        <ng-content />
      }
      <!-- Each area gets a new table, because only new elements ignore the second of two quick taps. -->
      @for (place of [step()]; track place) {
        @if (level().columns.length) {
          <app-area-table
            [heading]="level().heading ?? ''"
            [parentName]="level().parentName ?? ''"
            [resetLabel]="way().length > 1 ? (level().resetLabel ?? 'reset') : ''"
            [number]="level().number ?? 'Sno'"
            [columns]="level().columns"
            [figuresPerLine]="level().figuresPerLine"
            [splitRow]="level().splitRow"
            [loadable]="step().shown"
            [rows]="counted()"
            [search]="step().search()"
            [last]="!level().areaOf && !level().screenOf"
            (opened)="open($event)"
            (back)="restart()"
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
export class AreaFiguresComponent<Row extends object, Shown = readonly Row[], Sums = Shown> {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly opened = openedRecord<unknown>();
  private readonly justOpened = newlyOpenedRecord<unknown>();

  readonly settings = input.required<AreaFigures<Row, Shown, Sums>>();

  /** Emits when the screen is entered, before the figures are loaded. */
  readonly entered = output();
  /** Emits after each request for the figures. Load less urgent data then. */
  readonly asked = output();

  private readonly startArea = computed((): Partial<Row> & Area => {
    const record = this.session.record();
    return this.settings().startArea?.(record) ?? ((record?.user.lctn ?? {}) as Partial<Row>);
  });
  /** If the screen opens with a town, officers of the state can go up to the whole state. */
  private readonly areasAbove = computed((): Partial<Row>[] =>
    this.startArea().ulb_id &&
    isAt('state', this.session.role()) &&
    this.settings().level({}, undefined).areaOf
      ? [this.settings().state ?? {}]
      : [],
  );
  /** The opened areas, such as the state and a town. The last one is shown. */
  protected readonly way = rememberedChoice<readonly Step<Row, Shown, Sums>[]>(() =>
    [...this.areasAbove(), this.startArea()].map((place) => this.stepTo(place)),
  );
  protected readonly step = computed(() => this.way().at(-1)!);
  readonly place = computed(() => this.step().place);
  readonly loaded = computed(() => this.step().shown);
  readonly shown = computed(() => this.loaded().value());

  protected readonly today = currentDay();
  private readonly openedOn = openingDay();
  protected readonly day = shownDay({ daysAgo: () => this.settings().day?.daysAgo });

  protected readonly level = computed(() => this.settings().level(this.place(), this.shown()));
  readonly rows = computed(() => {
    const { rows, includes } = this.settings();
    const shown = this.shown();
    const all = (shown && (rows?.(shown) ?? (shown as unknown as readonly Row[]))) || [];
    return includes ? all.filter(includes) : all;
  });

  private readonly sums = computed(() => {
    const { totals } = this.settings();
    const from = totals?.request ? this.step().sums.value() : (this.shown() as Sums | undefined);
    return totals?.figures(from, this.place()) ?? [];
  });
  /** Label of the selected total, such as "Visited". */
  protected readonly chosen = rememberedChoice(() =>
    this.settings().totals?.initialSelection?.(this.opened()),
  );
  protected readonly figures = computed(() =>
    this.sums().map(({ includes, ...figure }): Figure =>
      includes
        ? {
            ...figure,
            isSelected: figure.label === this.chosen(),
            onTap: () => this.chosen.set(figure.label),
          }
        : figure,
    ),
  );
  protected readonly counted = computed(() => {
    const chosen = this.sums().find(({ label }) => label === this.chosen());
    return chosen?.includes ? this.rows().filter(chosen.includes) : this.rows();
  });

  private readonly page = viewChild.required(PageComponent);
  protected readonly entries = signal(0);

  constructor() {
    effect(() => {
      if (this.entries()) untracked(() => this.enter());
    });
  }

  load() {
    const { request, totals } = this.settings();
    const step = this.step();
    const askSums = () => totals?.request && this.read(step.sums, totals.request(this.wanted()));
    if (!totals?.loadsLast) askSums();
    this.read(step.shown, request(this.wanted()));
    if (totals?.loadsLast) askSums();
    step.shown.reload = () => this.load();
    this.asked.emit();
  }

  /** Shows an area that was chosen outside the table. Default: the whole state. */
  choose(place?: Area) {
    const state: Area = { ulb_id: '' };
    this.way.set((place ? [state, place] : [state]).map((it) => this.stepTo(it as Partial<Row>)));
    this.load();
  }

  private enter() {
    this.entered.emit();
    const { shown } = this.step();
    const given = this.settings().passedFigures?.(this.justOpened());
    if (given && !shown.requestKey && this.openedOn() === this.today()) shown.setData(given);
    else this.load();
  }

  protected renew(by: AreaFigures<Row>['returnsToStartOn']) {
    if (this.settings().returnsToStartOn === by)
      this.way.update((way) => way.slice(0, this.areasAbove().length + 1));
    this.load();
  }

  protected open(row: Row) {
    // Ignore a quick second tap on a row of the previous area.
    if (!this.rows().includes(row)) return;
    const { areaOf, screenOf } = this.level();
    if (screenOf) {
      this.screens.open(...screenOf(row, this.wanted()));
    } else if (areaOf) {
      this.way.update((way) => [...way, this.stepTo(areaOf(row))]);
      this.page().toTop();
      this.load();
    }
  }

  protected readonly up = () => {
    this.way.update((way) => way.slice(0, -1));
    this.load();
  };

  protected restart() {
    const { state } = this.settings();
    this.way.update(([first]) => [state && !this.startArea().ulb_id ? this.stepTo(state) : first]);
    this.load();
  }

  private wanted(): AreaQuery<Row> {
    return { area: this.place(), startArea: this.startArea(), day: this.day() };
  }

  private read<T>(into: Loadable<T | undefined>, [rte, options]: AreaRequest<T>) {
    return this.api.load<T | undefined>(into, rte, { convert: (data) => data ?? ([] as T), ...options });
  }

  private stepTo(place: Partial<Row>): Step<Row, Shown, Sums> {
    return {
      place,
      search: signal(''),
      shown: new Loadable<Shown | undefined>(undefined, this.settings().rows ? undefined : []),
      sums: new Loadable<Sums | undefined>(undefined),
    };
  }
}
