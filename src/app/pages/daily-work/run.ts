import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Records } from '@app/providers/api-service/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet, sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { forgetEntries } from '@app/providers/forms/kept-entries';
import { Screens } from '@app/providers/screens/screens';
import { turned, writtenDay } from '@app/providers/days';
import { isDone, openTask } from '@app/pages/daily-work/open-task';
import type { TaskDay } from '@app/pages/daily-work/places/places.records';
import { isPast } from '@app/pages/daily-work/unsent';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** A task whose run has begun. */
export type RunningTask = WorkflowTask & { wflw_rn_id: number; act_srtr_ts: string };

/** The route that lists the stages of a run. */
export const stagesOf = ({ wflw_rn_id, act_srtr_ts }: RunningTask) =>
  route`wf/user/current/workflow-run/${wflw_rn_id}/${writtenDay(act_srtr_ts, 'server')}`;

/** The route that lists a task's runs day by day. */
const runsOf = ({ wflw_id }: WorkflowTask) => route`wf/fncs/tckt/runs/${wflw_id}`;

export const completing = ({ wflw_rn_id }: RunningTask) => route`wf/${wflw_rn_id}/complete`;

const dayIn = (days: TaskDay[] | null | undefined, day: string) =>
  [days ?? []].flat().find(({ frmtd_dt }) => frmtd_dt === day);

const goesOn = ({ wflw_rn_id, today_wrk_end_in }: WorkflowTask) => !!wflw_rn_id && !isSet(today_wrk_end_in);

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
  /** Runs that were reported as complete. */
  private readonly closed = new Set<number>();

  constructor() {
    forgetEntries(this.store, isPast);
    this.session.ended.subscribe(() => {
      for (const it of [this.begun, this.starts, this.closed]) it.clear();
    });
  }

  /**
   * Gives the task with its run, which begins now if there is none. Undefined when it didn't, and the user has
   * been told. `day` is as lists write it, `24-12-2026`.
   */
  async start(task: WorkflowTask, day: string): Promise<RunningTask | undefined> {
    const { wflw_id, wflw_rn_id, act_srtr_ts } = task;
    if (!wflw_rn_id) return this.begun.get(`${wflw_id} ${day}`) ?? this.begin(task, day);
    this.closed.delete(wflw_rn_id); // the office may have opened it again
    return { ...task, wflw_rn_id, act_srtr_ts: act_srtr_ts || turned(day) };
  }

  /** The phone's own copy, as long as the run goes on. */
  keep(stages: WorkflowStage[]) {
    this.store.set('stages', stages);
  }

  /** Whether the server has the task's run as complete; undefined when that can't be read. */
  async isOver(task: WorkflowTask): Promise<boolean | undefined> {
    const days = await this.ask.list<TaskDay>(runsOf(task), { quiet: true });
    const isIt = (it: WorkflowTask) => sameId(it.wflw_rn_id, task.wflw_rn_id) && isSet(it.today_wrk_end_in);
    return days?.some(({ tasks }) => tasks?.some(isIt));
  }

  /**
   * True once the server has confirmed that the run is complete; else the user has been told. `from` is the form that
   * is sent with it, if there is one.
   */
  async complete(run: RunningTask, from: object = run): Promise<boolean> {
    const { wflw_rn_id } = run;
    if (this.closed.has(wflw_rn_id)) return false; // a second tap
    const reply = await this.records.change({
      from,
      of: {
        seen: () => ({ isOver: false }),
        read: async () => {
          const isOver = await this.isOver(run);
          return isOver === undefined ? undefined : { isOver };
        },
        values: ({ isOver }) => ({ isOver: isOver || '' }),
        words: () => '',
      },
      to: { isOver: true },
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
  private async begin(task: WorkflowTask, day: string): Promise<RunningTask | undefined> {
    const failed = ['The work could not be started', task.wflw_nm].filter(Boolean).join(': ');
    // The list may be older than the run: the page was reloaded, or a reply was lost.
    const days = await this.ask.reply<TaskDay[]>(runsOf(task), { failed });
    if (!days) return undefined;
    const today = dayIn(days.data, day);
    const tasks = today?.tasks ?? [];
    const begun = tasks.find(goesOn);
    if (begun) return this.start({ ...task, ...begun }, day);
    if (tasks.length && tasks.every(isDone)) {
      this.messages.toast('This task is done already.', 3000, { outcome: 'news' });
      await this.screens.open(...openTask({ ...task, ...tasks[0] }, today!), { replaceUrl: true });
      return undefined;
    }
    const key = `${task.wflw_id} ${day}`;
    const start = this.starts.get(key) ?? this.send(key, task, day, failed);
    this.starts.set(key, start);
    const late = new Promise<'late'>((end) => setTimeout(end, START_MS, 'late'));
    const run = await Promise.race([start, late]);
    if (run !== 'late') return run;
    this.messages.toast(failed, 3000, { outcome: 'failure' });
    return undefined;
  }

  private async send(key: string, task: WorkflowTask, day: string, failed: string) {
    const { wflw_id, wflw_nm } = task;
    const assrt_usr_id = this.session.user()?.usr_id;
    const find = async () => {
      const days = await this.ask.get<TaskDay[]>(runsOf(task), { quiet: true });
      const run = dayIn(days, day)?.tasks?.find(goesOn);
      return !!run && { data: { insertId: run.wflw_rn_id! } };
    };
    try {
      const reply = await this.records.add<{ insertId: number }>({
        from: {},
        finder: { find },
        under: 'nothing',
        request: () => ['wf/user/workflow-run', { wflw_id, wflw_nm, assrt_usr_id, date: turned(day) }],
        needs: 'insertId',
        cover: false,
        failed,
      });
      if (!reply) return undefined;
      const run = { ...task, wflw_rn_id: reply.data.insertId, act_srtr_ts: new Date().toISOString() };
      this.begun.set(key, run);
      this.store.set('wfRndtls', { wflw_rn_id: run.wflw_rn_id, strt_ts: run.act_srtr_ts });
      this.store.set('wflw_id', wflw_id);
      return run;
    } finally {
      this.starts.delete(key);
    }
  }
}
