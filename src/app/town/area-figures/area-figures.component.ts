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
import { Screens, chosenHere, justOpened, opened, openedOn } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { currentDay, shownDay } from '@app/ui/shown-day';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { AreaFigures, AreaRequest, Wanted } from './area-figures';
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
      [up]="way().length > 1 ? up : undefined"
      [search]="level().columns.length ? step().search() : undefined"
      (searchChange)="step().search.set($event ?? '')"
      (entered)="entries.set(entries() + 1)"
    >
      <ng-content ngProjectAs="[end]" select="[end]" />
      <!-- A search hides the totals, but not while one of them is selected. -->
      @if (!step().search() || chosen()) {
        @if (settings().sums; as sums) {
          <app-day-figures
            [heading]="sums.heading"
            [daysAgo]="settings().day?.ago ?? 0"
            [max]="settings().day?.upToToday && today()"
            [resets]="settings().day?.resets"
            [loaded]="sums.asks ? step().sums : step().shown"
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
            [within]="level().within ?? ''"
            [out]="way().length > 1 ? (level().out ?? 'reset') : ''"
            [number]="level().number ?? 'Sno'"
            [columns]="level().columns"
            [across]="level().across"
            [parts]="level().parts"
            [loaded]="step().shown"
            [rows]="counted()"
            [search]="step().search()"
            [last]="!level().into && !level().opens"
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
  private readonly opened = opened<unknown>();
  private readonly justOpened = justOpened<unknown>();

  readonly settings = input.required<AreaFigures<Row, Shown, Sums>>();

  /** Emits when the screen is entered, before the figures are loaded. */
  readonly entered = output();
  /** Emits after each request for the figures. Load less urgent data then. */
  readonly asked = output();

  private readonly startArea = computed((): Partial<Row> & Area => {
    const record = this.session.record();
    return this.settings().own?.(record) ?? ((record?.user.lctn ?? {}) as Partial<Row>);
  });
  /** If the screen opens with a town, officers of the state can go up to the whole state. */
  private readonly areasAbove = computed((): Partial<Row>[] =>
    this.startArea().ulb_id && isAt('state', this.session.role()) && this.settings().level({}, undefined).into
      ? [this.settings().state ?? {}]
      : [],
  );
  /** The opened areas, such as the state and a town. The last one is shown. */
  protected readonly way = chosenHere<readonly Step<Row, Shown, Sums>[]>(() =>
    [...this.areasAbove(), this.startArea()].map((place) => this.stepTo(place)),
  );
  protected readonly step = computed(() => this.way().at(-1)!);
  readonly place = computed(() => this.step().place);
  readonly loaded = computed(() => this.step().shown);
  readonly shown = computed(() => this.loaded().value());

  protected readonly today = currentDay();
  private readonly openedOn = openedOn();
  protected readonly day = shownDay({ ago: () => this.settings().day?.ago });

  protected readonly level = computed(() => this.settings().level(this.place(), this.shown()));
  readonly rows = computed(() => {
    const { rows, only } = this.settings();
    const shown = this.shown();
    const all = (shown && (rows?.(shown) ?? (shown as unknown as readonly Row[]))) || [];
    return only ? all.filter(only) : all;
  });

  private readonly sums = computed(() => {
    const { sums } = this.settings();
    const from = sums?.asks ? this.step().sums.value() : (this.shown() as Sums | undefined);
    return sums?.figures(from, this.place()) ?? [];
  });
  /** Label of the selected total, such as "Visited". */
  protected readonly chosen = chosenHere(() => this.settings().sums?.chosen?.(this.opened()));
  protected readonly figures = computed(() =>
    this.sums().map(({ counts, ...figure }): Figure =>
      counts
        ? {
            ...figure,
            chosen: figure.label === this.chosen(),
            tap: () => this.chosen.set(figure.label),
          }
        : figure,
    ),
  );
  protected readonly counted = computed(() => {
    const chosen = this.sums().find(({ label }) => label === this.chosen());
    return chosen?.counts ? this.rows().filter(chosen.counts) : this.rows();
  });

  private readonly page = viewChild.required(PageComponent);
  protected readonly entries = signal(0);

  constructor() {
    effect(() => {
      if (this.entries()) untracked(() => this.enter());
    });
  }

  load() {
    const { asks, sums } = this.settings();
    const step = this.step();
    const askSums = () => sums?.asks && this.read(step.sums, sums.asks(this.wanted()));
    if (!sums?.last) askSums();
    this.read(step.shown, asks(this.wanted()));
    if (sums?.last) askSums();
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
    const given = this.settings().given?.(this.justOpened());
    if (given && !shown.requestKey && this.openedOn() === this.today()) shown.take(given);
    else this.load();
  }

  protected renew(by: AreaFigures<Row>['restarts']) {
    if (this.settings().restarts === by) this.way.update((way) => way.slice(0, this.areasAbove().length + 1));
    this.load();
  }

  protected open(row: Row) {
    // Ignore a quick second tap on a row of the previous area.
    if (!this.rows().includes(row)) return;
    const { into, opens } = this.level();
    if (opens) {
      this.screens.open(...opens(row, this.wanted()));
    } else if (into) {
      this.way.update((way) => [...way, this.stepTo(into(row))]);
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

  private wanted(): Wanted<Row> {
    return { place: this.place(), own: this.startArea(), day: this.day() };
  }

  private read<T>(into: Loadable<T | undefined>, [rte, options]: AreaRequest<T>) {
    return this.api.load<T | undefined>(into, rte, { as: (data) => data ?? ([] as T), ...options });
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
