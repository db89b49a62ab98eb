import { Injectable, OnDestroy, computed, inject, signal } from '@angular/core';
import { Ask } from '../../providers/api-service/ask';
import { Loaded } from '../../providers/loaded';
import { route } from '../../providers/api-service/route';
import { Session } from '../../providers/api-service/session';
import { SvmInUse } from '../../providers/api-service/svm-in-use';
import { matching } from '../../ui/matching';
import { handlerData } from './handler-data';
import type { HandlerData, WorkCategory, WorkOption } from './work-dashboard.records';

/** A weak network carries a few requests well and sixty badly, and the screen that is opened next needs some. */
const AT_ONCE = 4;

/** An option with its figures, as far as they have come. */
export interface OptionFigures {
  option: WorkOption;
  figures: Loaded<HandlerData | undefined>;
}

export interface CategoryFigures {
  name: string;
  options: OptionFigures[];
}

/** The work of the chosen department, with each option's figures for the secretariat in use. */
@Injectable()
export class WorkCategories implements OnDestroy {
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);
  private readonly svm = inject(SvmInUse);

  protected readonly failed: string = 'Failed to fetch categories data.Please contact the administrator';
  // 0 stands for all, also where nothing is chosen: the server has no addresses with a gap.
  protected department = () => this.session.department()?.id ?? 0;
  protected figuresRoute = () => {
    const { svm_id, svm_qdrn_cd } = this.svm.svm() ?? { svm_id: 0, svm_qdrn_cd: '0' };
    return route`wf/workMontoring/fechdata/${svm_id}/${svm_qdrn_cd}`;
  };

  readonly ctgryData = new Loaded<CategoryFigures[]>([]);
  readonly queryText = signal('');
  /** Those whose own name, or an option's, holds the searched text. */
  readonly found = computed(
    () =>
      this.ctgryData
        .value()
        .filter(
          ({ name, options }) =>
            matching([[name, ...options.map(({ option }) => option.optn_nm)]], this.queryText()).length,
        ),
    { equal: (a, b) => a.length === b.length && a.every((category, i) => category === b[i]) },
  );

  /** Categories outlive a load: their cards stay, and keep their figures until newer ones come. */
  private readonly known = new Map<string, CategoryFigures>();
  private run?: object;

  ngOnDestroy() {
    this.run = undefined;
    this.abandon();
  }

  /** Loads for a new choice: nothing of the earlier one stays, or keeps the network busy. */
  choose() {
    this.abandon();
    this.ctgryData.clear();
    this.known.clear();
    return this.load();
  }

  /** Brings everything up to date, unless that is going on already. */
  async get() {
    if (!this.run) await this.load();
  }

  /** Asks for one option's figures. Its card shows them, or that they didn't come. */
  fetch({ option, figures }: OptionFigures) {
    return this.ask.load(figures, this.figuresRoute(), { post: option, as: handlerData, refused: '' });
  }

  /** The list, then the figures in its order, a few at a time. A newer load ends this one. */
  async load() {
    const run = (this.run = {});
    const as = (data: WorkCategory[] | null) => (data ?? []).map((category) => this.withFigures(category));
    const list = route`wf/workMontoring/categories/list/${this.department()}`;
    const loading = this.ask.load(this.ctgryData, list, { as, failed: this.failed, refused: '' });
    this.ctgryData.again = () => this.load();
    await loading;
    const waiting = this.ctgryData
      .value()
      .flatMap(({ options }) => options)
      .values();
    const inTurn = async () => {
      while (this.run === run) {
        const { value, done } = waiting.next();
        if (done) return;
        await this.fetch(value);
      }
    };
    await Promise.all(Array.from({ length: AT_ONCE }, inTurn));
    if (this.run === run) this.run = undefined;
  }

  private abandon() {
    for (const { options } of this.known.values()) for (const { figures } of options) this.ask.drop(figures);
  }

  private withFigures(category: WorkCategory): CategoryFigures {
    const key = JSON.stringify(category);
    const known = this.known.get(key) ?? {
      name: category.wrk_grp_nm,
      options: category.options.map((option) => ({ option, figures: new Loaded(undefined) })),
    };
    this.known.set(key, known);
    return known;
  }
}
