import { Injectable, OnDestroy, computed, inject, signal } from '@angular/core';
import { map, timeout } from 'rxjs';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask, Loaded } from '../../providers/api-service/ask';
import { route } from '../../providers/api-service/route';
import { Session } from '../../providers/api-service/session';
import { SvmInUse } from '../../providers/api-service/svm-in-use';
import { matching } from '../../ui/matching';
import { handlerData } from './handler-data';
import type { HandlerData, WorkCategory, WorkOption } from './work-dashboard.records';

/** A weak network carries a few requests well and sixty badly, and the screen that is opened next needs some. */
const AT_ONCE = 4;
const PATIENCE_MS = 45_000;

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
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);
  private readonly svm = inject(SvmInUse);

  protected readonly failed: string = 'Failed to fetch categories data.Please contact the administrator';
  protected department = () => this.session.department()?.id;
  protected figuresRoute = () => route`wf/workMontoring/fechdata/${this.svm.id()}/${this.svm.code()}`;

  readonly ctgryData = new Loaded<CategoryFigures[]>([]);
  readonly queryText = signal('');
  /** Those whose own name, or an option's, holds the searched text. */
  readonly found = computed(() =>
    this.ctgryData
      .value()
      .filter(
        ({ name, options }) =>
          matching([[name, ...options.map(({ option }) => option.optn_nm)]], this.queryText()).length,
      ),
  );

  /** Figures outlive their list: a card keeps its own until newer ones come. */
  private readonly figures = new Map<string, OptionFigures['figures']>();
  private run?: object;

  ngOnDestroy() {
    this.run = undefined;
  }

  /** Loads for a new choice: nothing of the earlier one stays. */
  choose() {
    this.ctgryData.clear();
    this.figures.clear();
    return this.load();
  }

  /** Brings everything up to date, unless that is going on already. */
  async get() {
    if (!this.run) await this.load();
  }

  /** Asks for one option's figures. Its card shows them, or that they didn't come. */
  fetch({ option, figures }: OptionFigures) {
    const request = this.api.post<HandlerData>(this.figuresRoute(), option).pipe(
      timeout(PATIENCE_MS),
      map((reply) => ({ ...reply, data: handlerData(reply.data) })),
    );
    return this.ask.load(figures, request, { refused: '' });
  }

  /** The list, then the figures in its order, a few at a time. A newer load ends this one. */
  async load() {
    const run = (this.run = {});
    const request = this.api
      .get<WorkCategory[]>(route`wf/workMontoring/categories/list/${this.department()}`)
      .pipe(map((reply) => ({ ...reply, data: reply.data?.map((category) => this.withFigures(category)) })));
    await this.ask.load(this.ctgryData, request, { failed: this.failed, refused: '' });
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

  private withFigures({ wrk_grp_nm, options }: WorkCategory): CategoryFigures {
    return {
      name: wrk_grp_nm,
      options: options.map((option) => {
        const key = JSON.stringify(option);
        const figures = this.figures.get(key) ?? new Loaded<HandlerData | undefined>(undefined);
        this.figures.set(key, figures);
        return { option, figures };
      }),
    };
  }
}
