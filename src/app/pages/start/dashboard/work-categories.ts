import { DestroyRef, computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Loaded } from '@app/providers/loaded';
import { matching } from '@app/ui/matching';
import { onNewDay } from '@app/ui/shown-day';
import { handlerData } from './handler-data';
import type { HandlerData, WorkCategory, WorkOption } from './work-dashboard.records';

/** Maximum number of parallel requests for figures. More would slow down a weak network, even for the next screen. */
const MAX_PARALLEL = 4;
/** Milliseconds after which a slow request no longer holds up the next one. Its reply is still shown when it comes. */
const SLOW_MS = 4000;

/** A kind of work on the dashboard (`option`) with its figures, which are loaded separately. */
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
  /** whether a card shows only its title if the server has no data for it; default: its figures are shown as 0 */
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

  /**
   * Categories with their figures. Key: the category as JSON. If a reload returns an unchanged category, its old
   * figures stay visible until the new ones arrive.
   */
  private readonly known = new Map<string, CategoryFigures>();
  /** Identifies the latest `load()`, so that an earlier one stops sending requests. Undefined if none is running. */
  private currentRun?: object;
  /** The kinds of work whose figures still have to be requested. */
  private queue: OptionFigures[] = [];
  /** The route of the last load. It contains the secretariat's id, and so shows whether the user has changed that. */
  private loadedRoute?: string;

  constructor(private readonly source: Source) {
    inject(DestroyRef).onDestroy(() => this.clear());
    // When a new day begins, clear the figures: if the new ones fail to load, yesterday's would look like today's.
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
   * Reloads all figures. Call it when the screen opens. A load that is still running isn't restarted, but at its end it
   * repeats what it has already requested.
   */
  async get() {
    // If the user has changed the secretariat on another screen, drop the old figures.
    if (this.loadedRoute !== this.source.figures()) return this.choose();
    if (!this.currentRun) return this.load();
    const all = this.all.value().flatMap(({ options }) => options);
    this.setQueue([...this.queue, ...all.filter((it) => !this.queue.includes(it))]);
  }

  /**
   * Loads the categories, and then their figures. Resolves without waiting for the figures. If an earlier load is still
   * running, stops it.
   */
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
            inPlace: option.hndlr_tx === 'm_tax', // Keep `null` rows: row 0 is the property tax, row 1 the water tax.
          }),
          new Promise((resolve) => setTimeout(resolve, SLOW_MS)),
        ]);
      }
    };
    await Promise.all(Array.from({ length: MAX_PARALLEL }, loadQueue));
    if (this.currentRun === run) this.currentRun = undefined;
  }

  /**
   * Sets which figures to request next. Figures that are already on the screen are marked as loading at once, because
   * their requests may have to wait.
   */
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
