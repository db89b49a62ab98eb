import { Injectable, computed, inject, signal } from '@angular/core';
import { Session } from './api-service/session';
import { Messages } from './messages';
import type { Form } from './records/unconfirmed';
import { unsentText } from './records/sent';
import { Stopped } from './stopped';

/** Covers the app while something runs that the user waits for. */
@Injectable({ providedIn: 'root' })
export class Cover {
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly runs = signal<readonly { exit: AbortController; says?: string }[]>([]);
  readonly on = computed(() => this.runs().length > 0);
  /** What the user reads meanwhile. */
  readonly says = computed(() => this.runs().findLast((it) => it.says)?.says);

  constructor() {
    this.session.ended.subscribe(() => this.leave());
  }

  /** Gives what the work brings; undefined when the user has stopped waiting. */
  async over<T>(work: (signal: AbortSignal) => Promise<T>, says?: string): Promise<T | undefined> {
    const exit = new AbortController();
    const run = { exit, says };
    this.runs.update((all) => [...all, run]);
    const left = new Promise<undefined>((leave) =>
      exit.signal.addEventListener('abort', () => leave(undefined)),
    );
    try {
      return await this.session.within(Promise.race([left, work(exit.signal)]));
    } finally {
      this.runs.update((all) => all.filter((it) => it !== run));
    }
  }

  /**
   * For what has to be known before a form is sent: a user who stops waiting sends nothing. A form that has been sent
   * already is about to go, and takes no second tap.
   */
  async before<T>(work: () => Promise<T>, from?: Pick<Form, 'unconfirmed'> & Partial<Form>): Promise<T> {
    if (from?.closed?.()) throw new Stopped();
    const found = await this.over(async () => ({ it: await work() }));
    if (found) return found.it;
    this.messages.toast(unsentText(from?.unconfirmed.doubt()), 4000, { outcome: 'news' });
    throw new Stopped();
  }

  /** The user has waited long enough. */
  leave() {
    for (const { exit } of this.runs()) exit.abort();
  }
}
