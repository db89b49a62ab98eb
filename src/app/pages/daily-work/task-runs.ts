import { Injectable, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId, sameValue } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import type { ArrivalCheck } from '@app/providers/records/sent-request';
import { Screens } from '@app/providers/screens/screens';
import { formatDate, reverseDate } from '@app/providers/days';
import { isDone, taskScreenOf } from '@app/pages/daily-work/task-screens';
import type { TaskDay } from '@app/pages/daily-work/places/places.records';
import {
  CategoryRunGroup,
  TaskParams,
  WorkflowStage,
  WorkflowTask,
} from '@app/pages/daily-work/work.records';

export type RunningTask = WorkflowTask & { wflw_rn_id: number; act_srtr_ts: string };

export const stagesRoute = ({ wflw_rn_id, act_srtr_ts }: RunningTask) =>
  route`wf/user/current/workflow-run/${wflw_rn_id}/${formatDate(act_srtr_ts, 'server')}`;

export const completionRoute = ({ wflw_rn_id }: RunningTask) => route`wf/${wflw_rn_id}/complete`;

/** The tasks of one kind of place (`details`) or of one day (`tasks`). */
type LoadedTaskGroup = Omit<CategoryRunGroup, 'frmtd_dt'> & Partial<TaskDay>;

const idOf = ({ wflw_id, wfid }: WorkflowTask) => wflw_id || wfid;

/** On one day, a place may have several tasks, each with its own schedule and run. */
const runKeyOf = ({ wflw_id, schde_nm }: WorkflowTask, day: string) => `${wflw_id} ${day} ${schde_nm}`;

const isRunning = ({ wflw_rn_id, today_wrk_end_in }: WorkflowTask) =>
  !!wflw_rn_id && !isFlagSet(today_wrk_end_in);

const showsRunAsComplete = ({ wflw_rn_id, today_wrk_end_in }: WorkflowTask, run: WorkflowTask) =>
  sameId(wflw_rn_id, run.wflw_rn_id) && isFlagSet(today_wrk_end_in);

const START_TIMEOUT_MS = 30_000;

/**
 * Begins and completes runs. A run is the server's record of one day's work on a task.
 *
 * - `start()` returns a task with its run. Screens call it when they open the task.
 * - `complete()` ends the run, once the work is saved.
 *
 * A second run would split the task's stages. So `start()` first checks whether the server has a run already. See
 * docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Runs {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  /** Runs that began on this phone, by task and day. */
  private readonly startedRuns = new Map<string, RunningTask>();
  private readonly pendingStarts = new Map<string, Promise<RunningTask | undefined>>();
  /** For each task and day, the object by which `Records` recognises a repeated request. */
  private readonly senders = new Map<string, object>();
  private readonly completedRunIds = new Set<number>();

  constructor() {
    this.session.ended.subscribe(() => {
      for (const it of [this.startedRuns, this.pendingStarts, this.senders, this.completedRunIds]) it.clear();
    });
  }

  /** Returns a task with its run. Begins a run if there is none; returns undefined if that isn't possible. */
  async start(openedTask: TaskParams, day: string): Promise<RunningTask | undefined> {
    const { wflw_rn_id, act_srtr_ts } = openedTask.wf;
    if (!wflw_rn_id)
      return this.startedRuns.get(runKeyOf(openedTask.wf, day)) ?? this.beginRun(openedTask, day);
    this.completedRunIds.delete(wflw_rn_id); // the office may have reopened this run
    return { ...openedTask.wf, wflw_rn_id, act_srtr_ts: act_srtr_ts || reverseDate(day) };
  }

  storeStages(stages: WorkflowStage[]) {
    this.store.set('stages', stages);
  }

  /** Asks the server whether a run is complete. Undefined: no reply came. */
  async isCompleteOnServer(
    reader: FreshReader,
    openedTask: TaskParams,
    run: WorkflowTask,
  ): Promise<boolean | undefined> {
    return (await this.readLatestTasks(reader, openedTask))?.some((it) => showsRunAsComplete(it, run));
  }

  /** Reports the run as complete. Returns whether the server has confirmed that. */
  async complete(openedTask: TaskParams, run: RunningTask, sender: object = run): Promise<boolean> {
    const { wflw_rn_id } = run;
    // Ignore a second tap.
    if (this.completedRunIds.has(wflw_rn_id)) return false;
    const reply = await this.records.add({
      sender,
      arrivalCheck: this.createArrivalCheck(openedTask, (it) => showsRunAsComplete(it, run)),
      parent: 'none',
      request: () => [completionRoute(run)],
      failed: 'The task could not be completed.',
    });
    if (!reply) return false;
    this.completedRunIds.add(wflw_rn_id);
    for (const [key, task] of this.startedRuns)
      if (task.wflw_rn_id === wflw_rn_id) this.startedRuns.delete(key);
    this.store.remove('wflw_id', 'wfRndtls', 'stages');
    return true;
  }

  private async beginRun(openedTask: TaskParams, day: string): Promise<RunningTask | undefined> {
    const { wf: task, ctgry = {} } = openedTask;
    // The names of the task's drafts contain its schedule, so keep it even if the office has changed it.
    const { wflw_id, wflw_nm, schde_nm } = task;
    const failed = ['The work could not be started', wflw_nm].filter(Boolean).join(': ');
    // The task may have been started already, although no reply came.
    const tasks = await this.readLatestTasks(this.api.createFreshReader(), openedTask);
    if (!tasks) return void this.messages.toast(failed, 3000, { outcome: 'failure' });
    const running = tasks.find(isRunning);
    if (running)
      return this.start({ ...openedTask, wf: { ...task, ...running, wflw_id, wflw_nm, schde_nm } }, day);
    if (tasks.length && tasks.every(isDone)) {
      this.messages.toast('This task is already done.', 3000, { outcome: 'news' });
      await this.screens.open(...taskScreenOf({ ...task, ...tasks[0], schde_nm }, ctgry, day), {
        replaceUrl: true,
      });
      return undefined;
    }
    const key = runKeyOf(task, day);
    const start = this.pendingStarts.get(key) ?? this.sendStartRequest(key, openedTask, day, failed);
    this.pendingStarts.set(key, start);
    const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, START_TIMEOUT_MS, undefined));
    return Promise.race([start, timeout]);
  }

  private async sendStartRequest(key: string, openedTask: TaskParams, day: string, failed: string) {
    const { wflw_id, wflw_nm } = openedTask.wf;
    const assrt_usr_id = this.session.user()?.usr_id;
    const sender = this.senders.get(key) ?? {};
    this.senders.set(key, sender);
    try {
      const reply = await this.records.add<{ insertId: number }>({
        sender,
        arrivalCheck: this.createArrivalCheck(openedTask, isRunning),
        parent: 'none',
        request: () => ['wf/user/workflow-run', { wflw_id, wflw_nm, assrt_usr_id, date: reverseDate(day) }],
        requiredReplyData: 'insertId',
        overlay: false,
        failed,
        // The default text says "Tap the button again", but the user has tapped none.
        unconfirmedAdvice: '',
      });
      if (!reply) return undefined;
      const run = {
        ...openedTask.wf,
        wflw_rn_id: reply.data.insertId,
        act_srtr_ts: new Date().toISOString(),
      };
      this.startedRuns.set(key, run);
      this.store.set('wfRndtls', { wflw_rn_id: run.wflw_rn_id, strt_ts: run.act_srtr_ts });
      this.store.set('wflw_id', wflw_id);
      return run;
    } finally {
      this.pendingStarts.delete(key);
    }
  }

  /** After a lost reply, checks with `hasArrived` whether the server has stored the request. */
  private createArrivalCheck(
    openedTask: TaskParams,
    hasArrived: (task: WorkflowTask) => boolean,
  ): ArrivalCheck {
    return {
      run: async () => {
        const reader = this.api.createFreshReader();
        const tasks = await this.readLatestTasks(reader, openedTask);
        const task = tasks?.find(hasArrived);
        if (!tasks || reader.isRefused) return undefined;
        return !!task && { data: { insertId: task.wflw_rn_id } };
      },
    };
  }

  private async readLatestTasks(
    reader: FreshReader,
    { wf, date, ctgry }: TaskParams,
  ): Promise<WorkflowTask[] | undefined> {
    // Without `listRoute`, the route that the task was loaded from, read the tasks of its place.
    const listRoute = ctgry?.listRoute ?? ctgry?.listed ?? route`wf/fncs/tckt/runs/${wf.wflw_id}`;
    const groups = await reader.list<LoadedTaskGroup>(listRoute, { fallback: [{ tasks: [wf] }] });
    const isSameTask = (it: WorkflowTask) => sameId(idOf(it), idOf(wf));
    const tasksAtPlace = groups
      ?.filter(({ frmtd_dt }) => (frmtd_dt || date) === date)
      .flatMap(({ details, tasks }) => tasks ?? details?.filter(isSameTask) ?? []);
    // If the place has only one task, don't compare schedules: the office may have changed it.
    if (tasksAtPlace?.length === 1) return tasksAtPlace;
    return tasksAtPlace?.filter(({ schde_nm }) => sameValue(schde_nm, wf.schde_nm));
  }
}
