import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import type { Look } from '@app/providers/api-service/look';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import type { Finder } from '@app/providers/records/sent';
import { Screens } from '@app/providers/screens/screens';
import { turned, writtenDay } from '@app/providers/days';
import { isDone, openTask } from '@app/pages/daily-work/open-task';
import type { TaskDay } from '@app/pages/daily-work/places/places.records';
import { CategoryRunGroup, RunOf, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** A task whose run has begun. See `Runs`. */
export type RunningTask = WorkflowTask & { wflw_rn_id: number; act_srtr_ts: string };

/** The route that lists the stages of a run. */
export const stagesOf = ({ wflw_rn_id, act_srtr_ts }: RunningTask) =>
  route`wf/user/current/workflow-run/${wflw_rn_id}/${writtenDay(act_srtr_ts, 'server')}`;

export const completing = ({ wflw_rn_id }: RunningTask) => route`wf/${wflw_rn_id}/complete`;

/**
 * A group in a list of tasks. Some lists have a group for each kind of place, with its tasks in `details`. Others have
 * one for each day, with the day's tasks in `tasks`.
 */
type ListedGroup = Omit<CategoryRunGroup, 'frmtd_dt'> & Partial<TaskDay>;

const idOf = ({ wflw_id, wfid }: WorkflowTask) => wflw_id || wfid;

const isRunning = ({ wflw_rn_id, today_wrk_end_in }: WorkflowTask) =>
  !!wflw_rn_id && !isSet(today_wrk_end_in);

const isEnded = ({ wflw_rn_id, today_wrk_end_in }: WorkflowTask, run: WorkflowTask) =>
  sameId(wflw_rn_id, run.wflw_rn_id) && isSet(today_wrk_end_in);

/** Milliseconds that a screen waits for a run to begin. After that, the request goes on in the background. */
const START_MS = 30_000;

/**
 * Begins and completes runs. A run is the server's record of one day's work on a task.
 *
 * - `start()` returns a task with its run. Screens call it when they open the task: the run begins then, unless the
 *   server has one for that day already.
 * - `complete()` ends the run, once the work is saved.
 *
 * A run must not begin twice: the task's stages would be spread over two runs. So `start()` first re-reads the list
 * that the task was opened from. If a reply is lost, the same list shows whether the request has arrived. See
 * docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Runs {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  /** Runs that began on this phone, by task and day. If a task was loaded earlier, it lacks the id of its run. */
  private readonly begun = new Map<string, RunningTask>();
  /** Requests to begin a run that are still waiting for the reply, by task and day. */
  private readonly pendingStarts = new Map<string, Promise<RunningTask | undefined>>();
  /**
   * The object that was passed to `Records` as `from` when a run should begin, by task and day. If the reply was lost,
   * the next attempt passes the same object. That tells `Records` to check first whether the run has begun.
   */
  private readonly identities = new Map<string, object>();
  /** Ids of the runs that this phone has completed. */
  private readonly completed = new Set<number>();

  constructor() {
    this.session.ended.subscribe(() => {
      for (const it of [this.begun, this.pendingStarts, this.identities, this.completed]) it.clear();
    });
  }

  /**
   * Returns the task with its run. If it has no run on this day, begins one. Returns undefined if that fails or takes
   * longer than `START_MS`, or if the task is already done. `day`: the date as `24-12-2026`.
   */
  async start(opened: RunOf, day: string): Promise<RunningTask | undefined> {
    const { wflw_id, wflw_rn_id, act_srtr_ts } = opened.wf;
    if (!wflw_rn_id) return this.begun.get(`${wflw_id} ${day}`) ?? this.begin(opened, day);
    this.completed.delete(wflw_rn_id); // the office may have reopened the run: let the user complete it again
    return { ...opened.wf, wflw_rn_id, act_srtr_ts: act_srtr_ts || turned(day) };
  }

  /** Stores a copy of the run's stages on the phone until the run is complete. The app itself never reads it. */
  keep(stages: WorkflowStage[]) {
    this.store.set('stages', stages);
  }

  /** Re-reads whether a run is complete: a colleague may have completed it. Undefined if no reply came. */
  async isOver(look: Look, opened: RunOf, run: WorkflowTask): Promise<boolean | undefined> {
    return (await this.tasksNow(look, opened))?.some((it) => isEnded(it, run));
  }

  /**
   * Reports a run as complete. Returns true if the server has confirmed that. If it hasn't, the user has been told why.
   * `from`: a form that is closed once the run is complete. Default: no form.
   */
  async complete(opened: RunOf, run: RunningTask, from: object = run): Promise<boolean> {
    const { wflw_rn_id } = run;
    // Ignore a second tap: the run is already complete.
    if (this.completed.has(wflw_rn_id)) return false;
    const reply = await this.records.add({
      from,
      finder: this.finder(opened, (it) => isEnded(it, run)),
      under: 'nothing',
      request: () => [completing(run)],
      failed: 'The task could not be completed.',
    });
    if (!reply) return false;
    this.completed.add(wflw_rn_id);
    for (const [key, task] of this.begun) if (task.wflw_rn_id === wflw_rn_id) this.begun.delete(key);
    this.store.remove('wflw_id', 'wfRndtls', 'stages');
    return true;
  }

  /**
   * Continues the task if it was already started on this day. Otherwise starts it. If the request to start it was sent
   * already, waits for its reply instead of sending another.
   */
  private async begin(opened: RunOf, day: string): Promise<RunningTask | undefined> {
    const { wf: task, ctgry = {} } = opened;
    const { wflw_id, wflw_nm } = task;
    const failed = ['The work could not be started', wflw_nm].filter(Boolean).join(': ');
    // Re-read the tasks: this one may have been started since, for example by a request whose reply was lost.
    const tasks = await this.tasksNow(this.ask.look(), opened);
    if (!tasks) return void this.messages.toast(failed, 3000, { outcome: 'failure' });
    const running = tasks.find(isRunning);
    // Keep the id and name of `task`: `running` may have them under other keys (`wfid` and `wfnm`).
    if (running) return this.start({ ...opened, wf: { ...task, ...running, wflw_id, wflw_nm } }, day);
    if (tasks.length && tasks.every(isDone)) {
      this.messages.toast('This task is already done.', 3000, { outcome: 'news' });
      await this.screens.open(...openTask({ ...task, ...tasks[0] }, ctgry, day), { replaceUrl: true });
      return undefined;
    }
    const key = `${wflw_id} ${day}`;
    const start = this.pendingStarts.get(key) ?? this.send(key, opened, day, failed);
    this.pendingStarts.set(key, start);
    const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, START_MS, undefined));
    return Promise.race([start, timeout]);
  }

  private async send(key: string, opened: RunOf, day: string, failed: string) {
    const { wflw_id, wflw_nm } = opened.wf;
    const assrt_usr_id = this.session.user()?.usr_id;
    const from = this.identities.get(key) ?? {};
    this.identities.set(key, from);
    try {
      const reply = await this.records.add<{ insertId: number }>({
        from,
        finder: this.finder(opened, isRunning),
        under: 'nothing',
        request: () => ['wf/user/workflow-run', { wflw_id, wflw_nm, assrt_usr_id, date: turned(day) }],
        needs: 'insertId',
        cover: false,
        failed,
        // No advice: by default, the user is told to tap the button again, but here they have only opened the task.
        unsureText: '',
      });
      if (!reply) return undefined;
      const run = { ...opened.wf, wflw_rn_id: reply.data.insertId, act_srtr_ts: new Date().toISOString() };
      this.begun.set(key, run);
      this.store.set('wfRndtls', { wflw_rn_id: run.wflw_rn_id, strt_ts: run.act_srtr_ts });
      this.store.set('wflw_id', wflw_id);
      return run;
    } finally {
      this.pendingStarts.delete(key);
    }
  }

  /** For lost replies: reads the task again. `hasArrived` tells from the task whether the request was saved. */
  private finder(opened: RunOf, hasArrived: (task: WorkflowTask) => boolean): Finder {
    return {
      find: async () => {
        const look = this.ask.look();
        const tasks = await this.tasksNow(look, opened);
        const task = tasks?.find(hasArrived);
        if (!tasks || look.isRefused) return undefined;
        return !!task && { data: { insertId: task.wflw_rn_id } };
      },
    };
  }

  /**
   * Re-reads the task's rows in the list that it was opened from. If the server refuses, returns them as they
   * were last known. Returns undefined if no reply came.
   */
  private async tasksNow(look: Look, { wf, date, ctgry }: RunOf): Promise<WorkflowTask[] | undefined> {
    // `listed` is missing in tasks that an earlier version of the app has stored on the phone.
    const listed = ctgry?.listed ?? route`wf/fncs/tckt/runs/${wf.wflw_id}`;
    const groups = await look.list<ListedGroup>(listed, { or: [{ tasks: [wf] }] });
    const isSame = (it: WorkflowTask) => sameId(idOf(it), idOf(wf));
    return groups
      ?.filter(({ frmtd_dt }) => (frmtd_dt || date) === date)
      .flatMap(({ details, tasks }) => tasks ?? details?.filter(isSame) ?? []);
  }
}
