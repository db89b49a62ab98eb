import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/api-service/same-id';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { forgetEntries } from '@app/providers/entry';
import { Screens } from '@app/providers/screens';
import { localDay } from '@app/ui/days';
import { writtenDay } from '@app/ui/written-day';
import { isDone, openTask } from '@app/pages/daily-work/open-task';
import type { TaskDay } from '@app/pages/daily-work/places/places.records';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** `24-12-2026` as `2026-12-24`, and back: the server's lists write days one way, most routes the other. */
export const turned = (day: string) => day.split('-').reverse().join('-');

/** A task whose run has begun. */
export type RunningTask = WorkflowTask & { wflw_rn_id: number; act_srtr_ts: string };

/** Whether it was begun for a task of a day that no list reaches back to. */
export function isPast(entry: string) {
  const [, day] = /\/\d+ (\d\d-\d\d-\d{4}) \d+\/\w+$/.exec(entry) ?? [];
  return !!day && turned(day) < localDay(14);
}

/** The route that lists the stages of a run. */
export const stagesOf = ({ wflw_rn_id, act_srtr_ts }: RunningTask) =>
  route`wf/user/current/workflow-run/${wflw_rn_id}/${writtenDay(act_srtr_ts, 'yyyy-MM-dd')}`;

/** A day's work on a task, as the server records it. */
@Injectable({ providedIn: 'root' })
export class Runs {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  /** Runs begun here, or just beginning: a list may still show their tasks as it was loaded before. */
  private readonly begun = new Map<string, Promise<RunningTask | undefined>>();
  /** Runs that are complete, or just being reported as that. */
  private readonly closed = new Set<number>();

  constructor() {
    forgetEntries(this.store, isPast);
    this.session.ended.subscribe(() => {
      this.begun.clear();
      this.closed.clear();
    });
  }

  /**
   * Gives the task with its run, which begins now if there is none. Undefined when it didn't, and the user has
   * been told. `day` is as lists write it, `24-12-2026`.
   */
  async start(task: WorkflowTask, day: string): Promise<RunningTask | undefined> {
    const { wflw_id, wflw_rn_id, act_srtr_ts } = task;
    if (wflw_rn_id) return { ...task, wflw_rn_id, act_srtr_ts: act_srtr_ts || turned(day) };
    const key = `${wflw_id} ${day}`;
    const begins = this.begun.get(key) ?? this.begin(task, day);
    this.begun.set(key, begins);
    const run = await begins;
    if (!run) this.begun.delete(key);
    return run;
  }

  /** The phone's own copy, as long as the run goes on. */
  keep(stages: WorkflowStage[]) {
    this.store.set('stages', stages);
  }

  /** True once the server has confirmed that the run is complete; else the user has been told. */
  async complete(run: RunningTask): Promise<boolean> {
    const { wflw_rn_id } = run;
    if (this.closed.has(wflw_rn_id)) return false; // a second tap
    this.closed.add(wflw_rn_id);
    const reply = await this.ask.send(route`wf/${wflw_rn_id}/complete`, undefined, {
      method: 'GET',
      from: run,
      failed: 'The task could not be completed.',
    });
    if (!reply) {
      this.closed.delete(wflw_rn_id);
      return false;
    }
    for (const [key, begins] of this.begun)
      if ((await begins)?.wflw_rn_id === wflw_rn_id) this.begun.delete(key);
    for (const key of ['wflw_id', 'wfRndtls', 'stages']) this.store.remove(key);
    return true;
  }

  private async begin(task: WorkflowTask, day: string): Promise<RunningTask | undefined> {
    const { wflw_id, wflw_nm } = task;
    const failed = `The work could not be started: ${wflw_nm}`;
    // The list may be older than the run: the page was reloaded, or a reply was lost.
    const days = await this.ask.reply<TaskDay[]>(route`wf/fncs/tckt/runs/${wflw_id}`, { failed });
    if (!days) return undefined;
    const today = [days.data ?? []].flat().find(({ frmtd_dt }) => frmtd_dt === day);
    const tasks = today?.tasks ?? [];
    const begun = tasks.find((it) => it.wflw_rn_id && !isSet(it.today_wrk_end_in));
    if (begun) return this.start({ ...task, ...begun }, day);
    if (tasks.length && tasks.every(isDone)) {
      this.messages.toast('This task is done already.', 3000, { outcome: 'news' });
      await this.screens.open(...openTask({ ...task, ...tasks[0] }, today!), { replaceUrl: true });
      return undefined;
    }
    const assrt_usr_id = this.session.user()?.usr_id;
    const reply = await this.ask.send<{ insertId: number }>(
      'wf/user/workflow-run',
      { wflw_id, wflw_nm, assrt_usr_id, date: turned(day) },
      // whether it arrived shows at the next look
      { from: {}, needs: 'insertId', cover: false, failed },
    );
    if (!reply) return undefined;
    const run = { ...task, wflw_rn_id: reply.data.insertId, act_srtr_ts: new Date().toISOString() };
    this.store.set('wfRndtls', { wflw_rn_id: run.wflw_rn_id, strt_ts: run.act_srtr_ts });
    this.store.set('wflw_id', wflw_id);
    return run;
  }
}
