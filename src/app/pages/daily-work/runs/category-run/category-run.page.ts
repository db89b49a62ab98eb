import { Component, computed, inject, linkedSignal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { shownDay } from '@app/ui/shown-day';
import { sum } from '@app/ui/sums';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY_PATH, tagWithListRoute, taskScreenOf } from '@app/pages/daily-work/task-screens';
import { reverseDate } from '@app/providers/days';
import { sameId, sameValue } from '@app/providers/compare';
import { PlaceCategory, TaskDayCounts } from '@app/town/screen-params.records';
import { CategoryRunGroup, TaskGroup, WorkflowTask } from '@app/pages/daily-work/work.records';

const VIEWS_BY_SEGMENT = { 1: 'Tasks', 2: 'Completed', 3: 'Pending' } as const;

const VIEW_SETTINGS = {
  Tasks: ['details', 'Totalcount', 'No assigned tasks for this date'],
  Completed: ['completed', 'Completedcount', 'No completed tasks for this date'],
  Pending: ['pending', 'pendingcount', 'No pending tasks for this date'],
} as const;

/** In requests, this id stands for all kinds of places. */
const ALL_CATEGORIES = 0;

type PlaceCategoryId = PlaceCategory['fnce_ctgry_id'];

/** The server may send the count as a text. */
const isZero = (count: unknown) => sameId(count, 0);

const tasksRoute = (day: string, kind: PlaceCategoryId) => route`wf/Ctgry/runs/${reverseDate(day)}/${kind}`;

/** Lists the tasks of one day, grouped by kind of place. */
@Component({
  selector: 'app-category-run',
  imports: [UI_COMPONENTS, HomeButtonComponent],
  templateUrl: './category-run.page.html',
  styleUrl: './category-run.page.css',
})
export default class CategoryRunPage {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);

  protected readonly idOf = ({ wflw_id, wfid }: WorkflowTask) => wflw_id || wfid;
  protected readonly listParams =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/CategoryWiseRun'>();
  private readonly categoryOrCardId = computed(
    () => this.listParams()?.fnce_ctgry_id ?? this.listParams()?.card,
  );
  private readonly selectedDay = shownDay({
    requestedDay: () => this.listParams()?.date && reverseDate(this.listParams()!.date!),
  });
  protected readonly date = computed(() => reverseDate(this.selectedDay()));
  /** The record that opened the screen; undefined after the user has chosen another day. */
  protected readonly openedDaySummary = computed(() =>
    this.listParams()?.date === this.date() ? this.listParams() : undefined,
  );
  protected readonly back = computed(() =>
    this.listParams()?.card ? '/app/tabs/home' : `${SANITARY_PATH}/wflw`,
  );

  private readonly selection = computed(
    () => ({ day: this.date(), categoryOrCard: this.categoryOrCardId() }),
    {
      equal: sameValue,
    },
  );
  protected readonly groups = linkedSignal({
    source: this.selection,
    computation: () => new Loadable<CategoryRunGroup[]>([]),
  });
  /** The kinds of places whose tasks couldn't be loaded. */
  private readonly missingGroups = computed(() =>
    this.groups()
      .value()
      .filter(({ listRoute }) => !listRoute),
  );
  protected readonly missingTasksText = computed(() => {
    const names = this.missingGroups().flatMap(({ fnce_ctgry_nm }) => fnce_ctgry_nm || []);
    return (
      this.missingGroups().length && `Some tasks are missing${names.length ? ': ' : ''}${names.join(', ')}.`
    );
  });
  private readonly loadedCounts = computed(
    () => new Loadable<TaskDayCounts | null>(this.openedDaySummary()?.data ?? null),
  );
  private readonly counts = computed(() => {
    const counts = this.loadedCounts().value();
    if (counts?.Totalcount != null) return counts;
    if (!this.groups().isKnown() || this.missingGroups().length) return undefined;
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

  protected readonly view = rememberedChoice<keyof typeof VIEW_SETTINGS>(
    () => VIEWS_BY_SEGMENT[untracked(this.listParams)?.segment ?? 1],
  );
  protected readonly viewLabels = computed(() => {
    const counts = this.counts();
    return (
      counts && {
        Tasks: `Assigned -${counts.Totalcount || 0}`,
        Completed: `Completed -${counts.Completedcount || 0}`,
        Pending: `Pending-${counts.pendingcount || 0}`,
      }
    );
  });
  protected readonly expandedIndex = linkedSignal({ source: this.view, computation: () => 0 });
  protected readonly emptyText = computed(() => VIEW_SETTINGS[this.view()][2]);
  protected readonly visibleGroups = computed(() => {
    const [list, count] = VIEW_SETTINGS[this.view()];
    if (isZero(this.counts()?.[count])) return [];
    return this.groups()
      .value()
      .filter(({ hide, listRoute }) => !hide && listRoute)
      .map((group) => ({ group, tasks: (group[list] ?? []).filter(({ hide }) => !hide) }))
      .filter(({ tasks }) => tasks.length || list !== 'completed');
  });

  protected async load() {
    const { day, categoryOrCard } = this.selection();
    this.api.load<TaskDayCounts | null, TaskDayCounts[]>(
      this.loadedCounts(),
      categoryOrCard ? route`wf/user/tasks/counts/${categoryOrCard}/${day}` : 'wf/user/tasks/counts',
      {
        convert: (days) =>
          (categoryOrCard ? days?.[0] : days?.find(({ frmtd_dt }) => frmtd_dt === day)) ?? null,
        failed: 'Failed to fetch tasks count. Please contact the administrator.',
        quiet: true,
      },
    );
    const groups = this.groups();
    if (categoryOrCard != null) {
      const rte = tasksRoute(day, categoryOrCard);
      return this.api.load(groups, rte, { convert: tagWithListRoute(rte) });
    }
    groups.reload = () => this.load();
    groups.state.set('loading');
    const previousGroups = groups.value();
    const latestGroups = await this.loadAllCategories(day, previousGroups);
    groups.setData(latestGroups);
    if (latestGroups?.some((group) => previousGroups.includes(group))) groups.state.set('failed');
  }

  /** Loads all tasks of a day. Some servers need one request for each kind of place. */
  private async loadAllCategories(
    day: string,
    previousGroups: readonly CategoryRunGroup[],
  ): Promise<CategoryRunGroup[] | undefined> {
    const reader = this.api.createFreshReader();
    const rte = tasksRoute(day, ALL_CATEGORIES);
    const all = await reader.list<CategoryRunGroup>(rte);
    const isIncomplete = all && !all.length && !isZero(this.loadedCounts().value()?.Totalcount);
    if (!reader.isRefused && !isIncomplete) return all && tagWithListRoute(rte)(all);
    const categories = await this.api.list<PlaceCategory>('wf/fncs/ctgry', { quiet: true });
    const lists = await Promise.all(
      (categories ?? []).map(async ({ fnce_ctgry_id, fnce_ctgry_nm }) => {
        const rte = tasksRoute(day, fnce_ctgry_id);
        const loadedGroups = await this.api.list<CategoryRunGroup>(rte, { quiet: true });
        if (loadedGroups) return tagWithListRoute(rte)(loadedGroups);
        const previous = previousGroups.filter(({ listRoute }) => listRoute === rte);
        return previous.length ? previous : [{ fnce_ctgry_nm }];
      }),
    );
    const groups: CategoryRunGroup[] = lists.flat();
    const isNone = categories && !groups.length && !Number(this.loadedCounts().value()?.Totalcount);
    return isNone || groups.some(({ listRoute }) => listRoute) ? groups : undefined;
  }

  protected open(task: WorkflowTask, group: TaskGroup) {
    return this.screens.open(...taskScreenOf(task, group, this.date()));
  }
}
