import { DestroyRef, computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Loaded } from '@app/providers/loaded';
import { matching } from '@app/ui/matching';
import { onNewDay } from '@app/ui/shown-day';
import { handlerData } from './handler-data';
import type { HandlerData, WorkCategory, WorkOption } from './work-dashboard.records';

/** Maximum number of parallel requests for figures. More would block a weak network, also for the next screen. */
const MAX_PARALLEL = 4;
/** Milliseconds after which a slow reply no longer delays the next request. It is still used when it arrives. */
const SLOW_MS = 4000;

/** An option with its figures, which are loaded separately. */
export interface OptionFigures {
  option: WorkOption;
  figures: Loaded<HandlerData | null>;
}

export interface CategoryFigures {
  name: string;
  options: OptionFigures[];
}

interface Source {
  /** returns the id of the department whose work is shown; 0: all departments */
  department: () => number;
  /** returns the route that loads the figures of an option */
  figures: () => string;
  /** message for the user if the categories can't be loaded */
  failed: string;
  /** whether an option shows only its title if the server has no data for it; default: its figures are shown as 0 */
  titleAlone?: boolean;
}

/**
 * The categories of work on a dashboard, each with its options and their figures. First loads the list of categories,
 * then the figures of each option, a few at a time. The user can search the categories through `queryText`.
 */
export class WorkCategories {
  private readonly ask = inject(Ask);

  readonly all = new Loaded<CategoryFigures[]>([]);
  readonly queryText = signal('');
  /** The categories that match the search, by their own name or by the name of an option. */
  readonly found = computed(
    () =>
      matching(this.all.value(), this.queryText(), ({ name, options }) => [
        name,
        ...options.map(({ option }) => option.optn_nm),
      ]),
    { equal: (a, b) => a.length === b.length && a.every((category, i) => category === b[i]) },
  );

  /** Categories by their JSON. A reload reuses unchanged ones, whose cards show old figures until new ones arrive. */
  private readonly known = new Map<string, CategoryFigures>();
  /** Identifies the load that is running; undefined if none is. */
  private currentRun?: object;
  /** The options whose figures still have to be requested. */
  private queue: OptionFigures[] = [];
  /** The route that the figures were loaded with. On Home it contains the secretariat, and changes with that. */
  private loadedRoute?: string;

  constructor(private readonly source: Source) {
    inject(DestroyRef).onDestroy(() => this.clear());
    // When a new day begins, the figures are cleared: if the new ones fail to load, yesterday's would pass for today's.
    onNewDay(() => {
      this.currentRun = undefined;
      for (const { figures } of this.options()) figures.clear();
    });
  }

  /** Call it when another department or secretariat was chosen. Drops the old figures, and loads the new ones. */
  choose() {
    this.clear();
    return this.load();
  }

  /**
   * Call it when the screen opens, to bring everything up to date. If a load is still running, it isn't restarted: at
   * its end, it repeats the requests that it had sent before this call.
   */
  async get() {
    // On another screen, the user may have chosen another secretariat.
    if (this.loadedRoute !== this.source.figures()) return this.choose();
    if (!this.currentRun) return this.load();
    const all = this.all.value().flatMap(({ options }) => options);
    this.setQueue([...this.queue, ...all.filter((it) => !this.queue.includes(it))]);
  }

  /** Loads everything, and resolves once the categories are listed. Their figures follow. Replaces a running load. */
  async load() {
    const run = (this.currentRun = {});
    const { department, figures, failed } = this.source;
    this.loadedRoute = figures();
    const as = (data: WorkCategory[] | null) => (data ?? []).map((category) => this.withFigures(category));
    const list = route`wf/workMontoring/categories/list/${department()}`;
    const loading = this.ask.load(this.all, list, { as, failed, quiet: true });
    this.all.again = () => this.load();
    await loading;
    this.loadFigures(run);
  }

  /** Loads the figures, a few at a time: first those that are missing, then those that may be out of date. */
  private async loadFigures(run: object) {
    const all = this.all.value().flatMap(({ options }) => options);
    this.setQueue(all.toSorted((a, b) => Number(!!a.figures.value()) - Number(!!b.figures.value())));
    const loadQueue = async () => {
      while (this.currentRun === run) {
        const next = this.queue.shift();
        if (!next) return;
        const { option, figures } = next;
        await Promise.race([
          this.ask.load(figures, this.source.figures(), {
            post: option,
            as: (data) => (data === null && this.source.titleAlone ? null : handlerData(data)),
            quiet: true,
            inPlace: option.hndlr_tx === 'm_tax', // Keep `null` rows: the index says which tax a row is.
          }),
          new Promise((resolve) => setTimeout(resolve, SLOW_MS)),
        ]);
      }
    };
    await Promise.all(Array.from({ length: MAX_PARALLEL }, loadQueue));
    if (this.currentRun === run) this.currentRun = undefined;
  }

  /** Sets the queue. Figures that are visible count as loading from now on, even if they are requested much later. */
  private setQueue(options: OptionFigures[]) {
    this.queue = options;
    for (const { figures } of options) if (figures.value()) figures.state.set('loading');
  }

  private options() {
    return [...this.known.values()].flatMap(({ options }) => options);
  }

  private clear() {
    this.currentRun = undefined;
    for (const { figures } of this.options()) this.ask.drop(figures);
    this.all.clear();
    this.known.clear();
  }

  private withFigures(category: WorkCategory): CategoryFigures {
    const key = JSON.stringify(category);
    const known = this.known.get(key) ?? {
      name: category.wrk_grp_nm,
      options: (category.options ?? []).map((option) => ({
        option,
        figures: new Loaded<HandlerData | null>(null),
      })),
    };
    this.known.set(key, known);
    return known;
  }
}
