import { DestroyRef, computed, inject, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Loaded } from '@app/providers/loaded';
import { matching } from '@app/ui/matching';
import { onNewDay } from '@app/ui/shown-day';
import { handlerData } from './handler-data';
import type { HandlerData, WorkCategory, WorkOption } from './work-dashboard.records';

/** A weak network carries a few requests well and sixty badly, and the screen that is opened next needs some. */
const AT_ONCE = 4;
/** After so many ms a slow answer holds up the others no longer. It may still come. */
const PATIENCE = 4000;

/** An option with its figures, as far as they have come. */
export interface OptionFigures {
  option: WorkOption;
  figures: Loaded<HandlerData | null>;
}

export interface CategoryFigures {
  name: string;
  options: OptionFigures[];
}

interface Source {
  /** 0 stands for all: the server has no addresses with a gap. */
  department: () => number;
  /** the route of an option's figures */
  figures: () => string;
  /** said when the list doesn't come */
  failed: string;
  /** Whether an option's title stands alone where a reply has no data; else its card counts nothing. */
  titleAlone?: boolean;
}

/** The work of a department, with each option's figures. */
export class WorkCategories {
  private readonly ask = inject(Ask);

  readonly all = new Loaded<CategoryFigures[]>([]);
  readonly queryText = signal('');
  /** The categories whose own name, or an option's, holds the searched text. */
  readonly found = computed(
    () =>
      matching(this.all.value(), this.queryText(), ({ name, options }) => [
        name,
        ...options.map(({ option }) => option.optn_nm),
      ]),
    { equal: (a, b) => a.length === b.length && a.every((category, i) => category === b[i]) },
  );

  /** Categories outlive a load: their cards stay, and keep their figures until newer ones come. */
  private readonly known = new Map<string, CategoryFigures>();
  /** The load that goes on. */
  private run?: object;
  /** What it still has to ask for. */
  private waiting: OptionFigures[] = [];
  /** The route that the figures were loaded by. */
  private loadedBy?: string;

  constructor(private readonly source: Source) {
    inject(DestroyRef).onDestroy(() => this.clear());
    // None of yesterday's figures stands as today's, also if no newer ones come.
    onNewDay(() => {
      this.run = undefined;
      for (const { figures } of this.options()) figures.clear();
    });
  }

  /** Loads for a new choice: nothing of the earlier one stays, or keeps the network busy. */
  choose() {
    this.clear();
    return this.load();
  }

  /** Brings everything up to date. What a load that goes on has asked for already comes once more, after the others. */
  async get() {
    // Another screen may have chosen another secretariat.
    if (this.loadedBy !== this.source.figures()) return this.choose();
    if (!this.run) return this.load();
    const all = this.all.value().flatMap(({ options }) => options);
    this.wait([...this.waiting, ...all.filter((it) => !this.waiting.includes(it))]);
  }

  /** Loads the list, and then the figures, of which nobody has to wait for all. A newer load ends this one. */
  async load() {
    const run = (this.run = {});
    const { department, figures, failed } = this.source;
    this.loadedBy = figures();
    const as = (data: WorkCategory[] | null) => (data ?? []).map((category) => this.withFigures(category));
    const list = route`wf/workMontoring/categories/list/${department()}`;
    const loading = this.ask.load(this.all, list, { as, failed, quiet: true });
    this.all.again = () => this.load();
    await loading;
    this.loadFigures(run);
  }

  /** A few at a time in the order of the list, those that are missing first. */
  private async loadFigures(run: object) {
    const all = this.all.value().flatMap(({ options }) => options);
    this.wait(all.toSorted((a, b) => Number(!!a.figures.value()) - Number(!!b.figures.value())));
    const inTurn = async () => {
      while (this.run === run) {
        const next = this.waiting.shift();
        if (!next) return;
        const { option, figures } = next;
        await Promise.race([
          this.ask.load(figures, this.source.figures(), {
            post: option,
            as: (data) => (data === null && this.source.titleAlone ? null : handlerData(data)),
            quiet: true,
            inPlace: option.hndlr_tx === 'm_tax', // the property's row, then the water's
          }),
          new Promise((resolve) => setTimeout(resolve, PATIENCE)),
        ]);
      }
    };
    await Promise.all(Array.from({ length: AT_ONCE }, inTurn));
    if (this.run === run) this.run = undefined;
  }

  /** Figures that stand there are being renewed from now on, however late their turn comes. */
  private wait(options: OptionFigures[]) {
    this.waiting = options;
    for (const { figures } of options) if (figures.value()) figures.state.set('loading');
  }

  private options() {
    return [...this.known.values()].flatMap(({ options }) => options);
  }

  private clear() {
    this.run = undefined;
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
