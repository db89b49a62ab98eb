import { Injectable, computed, inject, signal, untracked } from '@angular/core';
import { Session } from './api-service/session';
import { Loaded } from './loaded';
import { Messages } from './messages';
import type { Form } from './records/unconfirmed';
import { unsentText } from './records/sent';
import { Stopped } from './stopped';

/** Something of a list that goes out with a form. */
export interface Needed {
  /** what the user reads of it: "The road" */
  name: string;
  list: Loaded<unknown>;
  /** gives it, or what does instead */
  its: () => unknown;
  isChosen?: boolean;
  /** loads it, if it isn't to be loaded as it was last */
  again?: () => unknown;
}

/** How the app is covered. */
interface How {
  /** What the user reads. */
  says?: string;
  /** Whether who has begun to type goes on: only taps wait. */
  types?: boolean;
  /** Whether a form or a window only opens: the way back leaves it at once. */
  opens?: boolean;
  /** Aborted once the form is gone that the user waits for. */
  gone?: AbortSignal;
}

/** Covers the app while something runs that the user waits for. */
@Injectable({ providedIn: 'root' })
export class Cover {
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly runs = signal<readonly (How & { exit: AbortController })[]>([]);
  readonly on = computed(() => this.runs().length > 0);
  /** Whether the keyboard waits, too: what was typed into a form that is on its way would be lost. */
  readonly blocks = computed(() => this.runs().some((it) => !it.types));
  /** Whether there is no way back until it ends. */
  readonly holds = computed(() => this.runs().some((it) => !it.opens));
  readonly says = computed(() => this.runs().findLast((it) => it.says)?.says);

  /** Aborted when the user stops waiting for what covers the app now. */
  get left(): AbortSignal | undefined {
    return untracked(this.runs).at(-1)?.exit.signal;
  }

  constructor() {
    this.session.ended.subscribe(() => this.leave());
  }

  /** Gives what the work brings; undefined when the user has stopped waiting, or has left. */
  async over<T>(work: (signal: AbortSignal) => Promise<T>, how?: How): Promise<T | undefined> {
    if (how?.gone?.aborted) return undefined;
    const exit = new AbortController();
    how?.gone?.addEventListener('abort', () => exit.abort());
    const run = { ...how, exit };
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
  async beforeSending<T>(
    work: () => Promise<T>,
    from?: Pick<Form, 'unconfirmed'> & Partial<Form>,
  ): Promise<T> {
    if (from?.closed?.()) throw new Stopped();
    const found = await this.over(async () => ({ it: await work() }));
    if (found) return found.it;
    this.messages.toast(unsentText(from?.unconfirmed.doubt()), 4000, { outcome: 'news' });
    throw new Stopped();
  }

  /**
   * Waits for lists that a form needs, if they are late or have failed. False when it can't go out, and the user has been
   * told: no reply came, or what they chose isn't there. A list that the server refuses counts as empty otherwise.
   */
  async settled(from: Form, ...needed: readonly Needed[]): Promise<boolean> {
    const late = needed.filter(({ list }) => list.state() !== 'ready');
    const arrival = async ({ list, again = list.again }: Needed) => {
      if (!list.coming) await again?.();
      while (list.coming) await list.coming;
    };
    if (late.length) await this.beforeSending(() => Promise.all(late.map(arrival)), from);
    const isLost = ({ list }: Needed) => list.state() === 'failed' && !list.isRefused();
    const missing = needed.find((it) => !it.its() && (it.isChosen || isLost(it)));
    if (!missing) return true;
    const isLoaded = missing.list.state() === 'ready';
    const why = isLoaded ? 'could not be found. Choose again.' : 'could not be loaded. Try again.';
    const unsent = unsentText(from.unconfirmed.doubt());
    this.messages.toast(`${unsent} ${missing.name} ${why}`, 5000, { outcome: 'failure' });
    return false;
  }

  /** The user has waited long enough. */
  leave() {
    for (const { exit } of this.runs()) exit.abort();
  }
}
