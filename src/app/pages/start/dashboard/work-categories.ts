import { DestroyRef, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { searchRows } from '@app/ui/search-rows';
import { onNewDay } from '@app/ui/shown-day';
import { toCardData } from './card-data';
import type { CardData, WorkCategory, WorkOption } from './work-dashboard.records';

/** More parallel requests for figures would slow down a weak network. */
const MAX_PARALLEL_REQUESTS = 4;
/** Milliseconds after which a slow request no longer holds up the next one. */
const MAX_WAIT_FOR_REPLY_MS = 4000;

export interface OptionFigures {
  option: WorkOption;
  figures: Loadable<CardData | null>;
}

export interface CategoryFigures {
  name: string;
  options: OptionFigures[];
}

interface CategorySource {
  /** id of the chosen department; 0: all departments */
  departmentId: () => number;
  /** route that loads the figures of a card */
  figuresRoute: () => string;
  failed: string;
  /** whether a card without data shows only its title, instead of zeros */
  hidesMissingFigures?: boolean;
}

/** The categories of work on a dashboard. Loads their list, then their figures, a few at a time. */
export class WorkCategories {
  private readonly api = inject(Api);

  readonly all = new Loadable<CategoryFigures[]>([]);
  readonly queryText = signal('');
  readonly visibleCategories = computed(
    () =>
      searchRows(this.all.value(), this.queryText(), ({ name, options }) => [
        name,
        ...options.map(({ option }) => option.optn_nm),
      ]),
    { equal: (a, b) => a.length === b.length && a.every((category, i) => category === b[i]) },
  );

  private readonly categoriesByKey = new Map<string, CategoryFigures>();
  /** Identifies the latest `load()`. Earlier ones stop sending requests. */
  private latestLoadId?: object;
  private queue: OptionFigures[] = [];
  private routeOfLoadedFigures?: string;

  constructor(private readonly source: CategorySource) {
    inject(DestroyRef).onDestroy(() => this.clear());
    // When a new day begins, clear the figures: yesterday's would look like today's.
    onNewDay(() => {
      this.latestLoadId = undefined;
      for (const { figures } of this.allOptions()) figures.clear();
    });
  }

  /** Call it when the user has chosen another department or secretariat. */
  clearAndLoad() {
    this.clear();
    return this.load();
  }

  /** Reloads all figures. Call it when the screen opens. */
  async get() {
    // The user may have changed the secretariat on another screen.
    if (this.routeOfLoadedFigures !== this.source.figuresRoute()) return this.clearAndLoad();
    if (!this.latestLoadId) return this.load();
    const all = this.all.value().flatMap(({ options }) => options);
    this.setQueue([...this.queue, ...all.filter((it) => !this.queue.includes(it))]);
  }

  /** Resolves once the categories are loaded, without waiting for their figures. */
  async load() {
    const loadId = (this.latestLoadId = {});
    const { departmentId, figuresRoute, failed } = this.source;
    this.routeOfLoadedFigures = figuresRoute();
    const convert = (data: WorkCategory[] | null) =>
      (data ?? []).map((category) => this.toCategoryFigures(category));
    const list = route`wf/workMontoring/categories/list/${departmentId()}`;
    const listLoading = this.api.load(this.all, list, { convert, failed, quiet: true });
    this.all.reload = () => this.load();
    await listLoading;
    this.loadFigures(loadId);
  }

  /** Loads missing figures first, then reloads the others. */
  private async loadFigures(loadId: object) {
    const all = this.all.value().flatMap(({ options }) => options);
    this.setQueue(all.toSorted((a, b) => Number(!!a.figures.value()) - Number(!!b.figures.value())));
    const loadQueue = async () => {
      while (this.latestLoadId === loadId) {
        const next = this.queue.shift();
        if (!next) return;
        const { option, figures } = next;
        await Promise.race([
          this.api.load(figures, this.source.figuresRoute(), {
            post: option,
            convert: (data) => (data === null && this.source.hidesMissingFigures ? null : toCardData(data)),
            quiet: true,
            // For taxes, keep empty rows: row 0 is the property tax, row 1 the water tax.
            keepsEmptyRows: option.hndlr_tx === 'm_tax',
          }),
          new Promise((resolve) => setTimeout(resolve, MAX_WAIT_FOR_REPLY_MS)),
        ]);
      }
    };
    await Promise.all(Array.from({ length: MAX_PARALLEL_REQUESTS }, loadQueue));
    if (this.latestLoadId === loadId) this.latestLoadId = undefined;
  }

  private setQueue(options: OptionFigures[]) {
    this.queue = options;
    for (const { figures } of options) if (figures.value()) figures.state.set('loading');
  }

  private allOptions() {
    return [...this.categoriesByKey.values()].flatMap(({ options }) => options);
  }

  private clear() {
    this.latestLoadId = undefined;
    for (const { figures } of this.allOptions()) this.api.abortRequest(figures);
    this.all.clear();
    this.categoriesByKey.clear();
  }

  private toCategoryFigures(category: WorkCategory): CategoryFigures {
    const key = JSON.stringify(category);
    const categoryFigures = this.categoriesByKey.get(key) ?? {
      name: category.wrk_grp_nm,
      options: (category.options ?? []).map((option) => ({
        option,
        figures: new Loadable<CardData | null>(null),
      })),
    };
    this.categoriesByKey.set(key, categoryFigures);
    return categoryFigures;
  }
}
