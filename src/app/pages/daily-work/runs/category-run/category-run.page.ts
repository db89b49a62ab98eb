import { Component, computed, inject, linkedSignal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { shownDay } from '@app/ui/shown-day';
import { sum } from '@app/ui/sums';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY, listedBy, openTask } from '@app/pages/daily-work/open-task';
import { reverseDate } from '@app/providers/days';
import { sameId, sameValue } from '@app/providers/same';
import { FunctionCategory, TaskDayCounts } from '@app/town/handed.records';
import { CategoryRunGroup, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

const VIEWS = { 1: 'Tasks', 2: 'Completed', 3: 'Pending' } as const;

const LISTS = {
  Tasks: ['details', 'Totalcount', 'No assigned tasks for this date'],
  Completed: ['completed', 'Completedcount', 'No completed tasks for this date'],
  Pending: ['pending', 'pendingcount', 'No pending tasks for this date'],
} as const;

/** In requests, this id stands for all kinds of places. */
const ALL = 0;

type KindId = FunctionCategory['fnce_ctgry_id'];

/** The server may send the count as a text. */
const isZero = (count: unknown) => sameId(count, 0);

const tasksOn = (day: string, kind: KindId) => route`wf/Ctgry/runs/${reverseDate(day)}/${kind}`;

/** Lists the tasks of one day, grouped by kind of place. */
@Component({
  selector: 'app-category-run',
  imports: [BLOCKS, HomeButtonComponent],
  templateUrl: './category-run.page.html',
  styleUrl: './category-run.page.css',
})
export default class CategoryRunPage {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);

  protected readonly idOf = ({ wflw_id, wfid }: WorkflowTask) => wflw_id || wfid;
  protected readonly tasksOf =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/CategoryWiseRun'>();
  private readonly card = computed(() => this.tasksOf()?.fnce_ctgry_id ?? this.tasksOf()?.card);
  private readonly shownDay = shownDay({
    openedFor: () => this.tasksOf()?.date && reverseDate(this.tasksOf()!.date!),
  });
  protected readonly date = computed(() => reverseDate(this.shownDay()));
  /** The record that opened the screen; undefined after the user has chosen another day. */
  protected readonly known = computed(() =>
    this.tasksOf()?.date === this.date() ? this.tasksOf() : undefined,
  );
  protected readonly back = computed(() => (this.tasksOf()?.card ? '/app/tabs/home' : `${SANITARY}/wflw`));

  private readonly choice = computed(() => ({ day: this.date(), card: this.card() }), {
    equal: sameValue,
  });
  protected readonly groups = linkedSignal({
    source: this.choice,
    computation: () => new Loadable<CategoryRunGroup[]>([]),
  });
  /** The kinds of places whose tasks couldn't be loaded. */
  private readonly missing = computed(() =>
    this.groups()
      .value()
      .filter(({ listed }) => !listed),
  );
  protected readonly lacks = computed(() => {
    const names = this.missing().flatMap(({ fnce_ctgry_nm }) => fnce_ctgry_nm || []);
    return this.missing().length && `Some tasks are missing${names.length ? ': ' : ''}${names.join(', ')}.`;
  });
  private readonly counted = computed(() => new Loadable<TaskDayCounts | null>(this.known()?.data ?? null));
  private readonly counts = computed(() => {
    const counts = this.counted().value();
    if (counts?.Totalcount != null) return counts;
    if (!this.groups().isKnown() || this.missing().length) return undefined;
    const count = (list: 'details' | 'completed' | 'pending') =>
      sum(
        this.groups()
          .value()
          .map((group) => group[list]?.length),
      );
    return {
      Totalcount: count('details'),
      Completedcount: count('completed'),
      pendingcount: count('pending'),
    };
  });

  protected readonly view = rememberedChoice<keyof typeof LISTS>(
    () => VIEWS[untracked(this.tasksOf)?.segment ?? 1],
  );
  protected readonly views = computed(() => {
    const counts = this.counts();
    return (
      counts && {
        Tasks: `Assigned -${counts.Totalcount || 0}`,
        Completed: `Completed -${counts.Completedcount || 0}`,
        Pending: `Pending-${counts.pendingcount || 0}`,
      }
    );
  });
  protected readonly unfolded = linkedSignal({ source: this.view, computation: () => 0 });
  protected readonly empty = computed(() => LISTS[this.view()][2]);
  protected readonly shown = computed(() => {
    const [list, count] = LISTS[this.view()];
    if (isZero(this.counts()?.[count])) return [];
    return this.groups()
      .value()
      .filter(({ hide, listed }) => !hide && listed)
      .map((group) => ({ group, tasks: (group[list] ?? []).filter(({ hide }) => !hide) }))
      .filter(({ tasks }) => tasks.length || list !== 'completed');
  });

  protected async load() {
    const { day, card } = this.choice();
    this.api.load<TaskDayCounts | null, TaskDayCounts[]>(
      this.counted(),
      card ? route`wf/user/tasks/counts/${card}/${day}` : 'wf/user/tasks/counts',
      {
        convert: (days) => (card ? days?.[0] : days?.find(({ frmtd_dt }) => frmtd_dt === day)) ?? null,
        failed: 'Failed to fetch tasks count. Please contact the administrator.',
        quiet: true,
      },
    );
    const groups = this.groups();
    if (card != null) {
      const rte = tasksOn(day, card);
      return this.api.load(groups, rte, { convert: listedBy(rte) });
    }
    groups.reload = () => this.load();
    groups.state.set('loading');
    const before = groups.value();
    const now = await this.ofAllKinds(day, before);
    groups.setData(now);
    if (now?.some((group) => before.includes(group))) groups.state.set('failed');
  }

  /** Loads all tasks of a day. Some servers need one request for each kind of place. */
  private async ofAllKinds(
    day: string,
    before: readonly CategoryRunGroup[],
  ): Promise<CategoryRunGroup[] | undefined> {
    const reader = this.api.freshReader();
    const rte = tasksOn(day, ALL);
    const all = await reader.list<CategoryRunGroup>(rte);
    const isIncomplete = all && !all.length && !isZero(this.counted().value()?.Totalcount);
    if (!reader.isRefused && !isIncomplete) return all && listedBy(rte)(all);
    const kinds = await this.api.list<FunctionCategory>('wf/fncs/ctgry', { quiet: true });
    const lists = await Promise.all(
      (kinds ?? []).map(async ({ fnce_ctgry_id, fnce_ctgry_nm }) => {
        const rte = tasksOn(day, fnce_ctgry_id);
        const loaded = await this.api.list<CategoryRunGroup>(rte, { quiet: true });
        if (loaded) return listedBy(rte)(loaded);
        const known = before.filter(({ listed }) => listed === rte);
        return known.length ? known : [{ fnce_ctgry_nm }];
      }),
    );
    const groups: CategoryRunGroup[] = lists.flat();
    const isNone = kinds && !groups.length && !Number(this.counted().value()?.Totalcount);
    return isNone || groups.some(({ listed }) => listed) ? groups : undefined;
  }

  protected open(task: WorkflowTask, group: TaskGroup) {
    return this.screens.open(...openTask(task, group, this.date()));
  }
}
