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

/** A task whose run has begun. */
export type RunningTask = WorkflowTask & { wflw_rn_id: number; act_srtr_ts: string };

/** The route that lists the stages of a run. */
export const stagesOf = ({ wflw_rn_id, act_srtr_ts }: RunningTask) =>
  route`wf/user/current/workflow-run/${wflw_rn_id}/${writtenDay(act_srtr_ts, 'server')}`;

export const completing = ({ wflw_rn_id }: RunningTask) => route`wf/${wflw_rn_id}/complete`;

/** The tasks of a kind of place on one day, or those of one place day by day. */
type Listed = Omit<CategoryRunGroup, 'frmtd_dt'> & Partial<TaskDay>;

const idOf = ({ wflw_id, wfid }: WorkflowTask) => wflw_id || wfid;

const goesOn = ({ wflw_rn_id, today_wrk_end_in }: WorkflowTask) => !!wflw_rn_id && !isSet(today_wrk_end_in);

const isEnded = ({ wflw_rn_id, today_wrk_end_in }: WorkflowTask, run: WorkflowTask) =>
  sameId(wflw_rn_id, run.wflw_rn_id) && isSet(today_wrk_end_in);

/** How long a screen waits for a start. The request itself may take longer. */
const START_MS = 30_000;

/** A day's work on a task, as the server records it. */
@Injectable({ providedIn: 'root' })
export class Runs {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  /** Runs begun here: a list may still show their tasks as it was loaded before. */
  private readonly begun = new Map<string, RunningTask>();
  /** Starts without a reply yet. */
  private readonly starts = new Map<string, Promise<RunningTask | undefined>>();
  /** What stands for each of them: a start whose reply was lost may have arrived. */
  private readonly tried = new Map<string, object>();
  /** Runs that were reported as complete. */
  private readonly closed = new Set<number>();

  constructor() {
    this.session.ended.subscribe(() => {
      for (const it of [this.begun, this.starts, this.tried, this.closed]) it.clear();
    });
  }

  /**
   * Gives the task with its run, which begins now if there is none. Undefined when it didn't, and the user has
   * been told. `day` is as lists write it, `24-12-2026`.
   */
  async start(of: RunOf, day: string): Promise<RunningTask | undefined> {
    const { wflw_id, wflw_rn_id, act_srtr_ts } = of.wf;
    if (!wflw_rn_id) return this.begun.get(`${wflw_id} ${day}`) ?? this.begin(of, day);
    this.closed.delete(wflw_rn_id); // the office may have opened it again
    return { ...of.wf, wflw_rn_id, act_srtr_ts: act_srtr_ts || turned(day) };
  }

  /** The phone's own copy, as long as the run goes on. */
  keep(stages: WorkflowStage[]) {
    this.store.set('stages', stages);
  }

  /** Whether the task's run is complete by now; undefined when no reply came. */
  async isOver(look: Look, of: RunOf, run: WorkflowTask): Promise<boolean | undefined> {
    return (await this.tasksNow(look, of))?.some((it) => isEnded(it, run));
  }

  /**
   * True once the server has confirmed that the run is complete; else the user has been told. `from` is the form that
   * is sent with it, if there is one.
   */
  async complete(of: RunOf, run: RunningTask, from: object = run): Promise<boolean> {
    const { wflw_rn_id } = run;
    if (this.closed.has(wflw_rn_id)) return false; // a second tap
    const reply = await this.records.add({
      from,
      finder: this.finder(of, (it) => isEnded(it, run)),
      under: 'nothing',
      request: () => [completing(run)],
      failed: 'The task could not be completed.',
    });
    if (!reply) return false;
    this.closed.add(wflw_rn_id);
    for (const [key, begun] of this.begun) if (begun.wflw_rn_id === wflw_rn_id) this.begun.delete(key);
    this.store.remove('wflw_id', 'wfRndtls', 'stages');
    return true;
  }

  /** Goes on with the run that the server has; without one it begins now, unless it is just beginning. */
  private async begin(of: RunOf, day: string): Promise<RunningTask | undefined> {
    const { wf: task, ctgry = {} } = of;
    const { wflw_id, wflw_nm } = task;
    const failed = ['The work could not be started', wflw_nm].filter(Boolean).join(': ');
    // The screen may know it from before the run: the page was reloaded, or a reply was lost.
    const tasks = await this.tasksNow(this.ask.look(), of);
    if (!tasks) return void this.messages.toast(failed, 3000, { outcome: 'failure' });
    const begun = tasks.find(goesOn);
    // The list may have its id and name under other keys.
    if (begun) return this.start({ ...of, wf: { ...task, ...begun, wflw_id, wflw_nm } }, day);
    if (tasks.length && tasks.every(isDone)) {
      this.messages.toast('This task is already done.', 3000, { outcome: 'news' });
      await this.screens.open(...openTask({ ...task, ...tasks[0] }, ctgry, day), { replaceUrl: true });
      return undefined;
    }
    const key = `${wflw_id} ${day}`;
    const start = this.starts.get(key) ?? this.send(key, of, day, failed);
    this.starts.set(key, start);
    const late = new Promise<undefined>((end) => setTimeout(end, START_MS, undefined));
    return Promise.race([start, late]);
  }

  private async send(key: string, of: RunOf, day: string, failed: string) {
    const { wflw_id, wflw_nm } = of.wf;
    const assrt_usr_id = this.session.user()?.usr_id;
    const from = this.tried.get(key) ?? {};
    this.tried.set(key, from);
    try {
      const reply = await this.records.add<{ insertId: number }>({
        from,
        finder: this.finder(of, goesOn),
        under: 'nothing',
        request: () => ['wf/user/workflow-run', { wflw_id, wflw_nm, assrt_usr_id, date: turned(day) }],
        needs: 'insertId',
        cover: false,
        failed,
        // Who has only opened the task knows of none: saving a stage begins it again.
        unsureText: '',
      });
      if (!reply) return undefined;
      const run = { ...of.wf, wflw_rn_id: reply.data.insertId, act_srtr_ts: new Date().toISOString() };
      this.begun.set(key, run);
      this.store.set('wfRndtls', { wflw_rn_id: run.wflw_rn_id, strt_ts: run.act_srtr_ts });
      this.store.set('wflw_id', wflw_id);
      return run;
    } finally {
      this.starts.delete(key);
    }
  }

  /** Finds out whether a start or an end has arrived: the task then is as it should be. */
  private finder(of: RunOf, isIt: (task: WorkflowTask) => boolean): Finder {
    return {
      find: async () => {
        const look = this.ask.look();
        const tasks = await this.tasksNow(look, of);
        const task = tasks?.find(isIt);
        if (!tasks || look.isRefused) return undefined;
        return !!task && { data: { insertId: task.wflw_rn_id } };
      },
    };
  }

  /**
   * What the list that has shown the task says of it by now; where the server refuses that, what the screen knows.
   * Undefined when no reply came.
   */
  private async tasksNow(look: Look, { wf, date, ctgry }: RunOf): Promise<WorkflowTask[] | undefined> {
    // What was kept by an earlier version of the app doesn't name its list.
    const listed = ctgry?.listed ?? route`wf/fncs/tckt/runs/${wf.wflw_id}`;
    const groups = await look.list<Listed>(listed, { or: [{ tasks: [wf] }] });
    const isIt = (it: WorkflowTask) => sameId(idOf(it), idOf(wf));
    return groups
      ?.filter(({ frmtd_dt }) => (frmtd_dt || date) === date)
      .flatMap(({ details, tasks }) => tasks ?? details?.filter(isIt) ?? []);
  }
}
