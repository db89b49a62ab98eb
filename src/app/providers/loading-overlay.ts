import { Injectable, computed, inject, signal, untracked } from '@angular/core';
import { unsentText } from './api-service/replies';
import { Session } from './api-service/session';
import { Loadable } from './loadable';
import { Messages } from './messages';
import { Cancelled } from './cancelled';

/** A value that a form needs from a list, such as the road of a drain. */
export interface Needed {
  /** the value's name in messages, such as "The road" */
  name: string;
  list: Loadable<unknown>;
  /** returns the value from the list, such as the chosen road; undefined if it isn't there */
  its: () => unknown;
  /** whether the form can't be sent without this value */
  isChosen?: boolean;
  /** reloads the list. Default: repeats the last request */
  reload?: () => unknown;
}

/** What the overlay needs to know about the form that is to be sent. */
interface SentForm {
  readonly unconfirmed: { readonly request: () => unknown };
  readonly closed?: () => boolean;
}

interface OverlayOptions {
  /** The text on the overlay, such as "Logging out". */
  text?: string;
  /** Whether the user can go on typing under the overlay. */
  allowsTyping?: boolean;
  /** Whether the user can go back while they wait. */
  allowsBack?: boolean;
  /** Aborted when the form closes. The overlay then disappears. */
  gone?: AbortSignal;
}

/**
 * Shows the loading overlay while the user waits, such as for the reply to a save.
 *
 * - `showDuring()` shows it while a promise is pending.
 * - `beforeSending()` waits for what a form needs, such as the user's location.
 * - `ensureLoaded()` waits for the lists that a form needs.
 *
 * The overlay stays until the last of these has ended. After 10 s it offers "Stop waiting", which ends them all. See
 * docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class LoadingOverlay {
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly tasks = signal<readonly (OverlayOptions & { exit: AbortController })[]>([]);
  readonly isShown = computed(() => this.tasks().length > 0);
  /** Whether the overlay also blocks the keyboard. Text typed during a save would be lost. */
  readonly blocksKeyboard = computed(() => this.tasks().some((it) => !it.allowsTyping));
  /** Whether the overlay also prevents going back. */
  readonly blocksBack = computed(() => this.tasks().some((it) => !it.allowsBack));
  readonly text = computed(() => this.tasks().findLast((it) => it.text)?.text);

  /** Aborts when the user taps "Stop waiting". Undefined while no overlay is shown. */
  get stopSignal(): AbortSignal | undefined {
    return untracked(this.tasks).at(-1)?.exit.signal;
  }

  constructor() {
    this.session.ended.subscribe(() => this.stopWaiting());
  }

  /**
   * Shows the overlay until the work is done. Returns undefined if the user stops waiting, and throws `Cancelled` if
   * the session ends.
   */
  async showDuring<T>(
    work: (signal: AbortSignal) => Promise<T>,
    options?: OverlayOptions,
  ): Promise<T | undefined> {
    if (options?.gone?.aborted) return undefined;
    const exit = new AbortController();
    options?.gone?.addEventListener('abort', () => exit.abort());
    const task = { ...options, exit };
    this.tasks.update((all) => [...all, task]);
    const stopped = new Promise<undefined>((resolve) =>
      exit.signal.addEventListener('abort', () => resolve(undefined)),
    );
    try {
      return await this.session.cancelIfEnded(Promise.race([stopped, work(exit.signal)]));
    } finally {
      this.tasks.update((all) => all.filter((it) => it !== task));
    }
  }

  /**
   * Waits for something that a form needs, such as the user's location. If the user stops waiting, tells them that
   * nothing was sent, and throws `Cancelled`.
   */
  async beforeSending<T>(work: () => Promise<T>, from?: SentForm): Promise<T> {
    if (from?.closed?.()) throw new Cancelled();
    const found = await this.showDuring(async () => ({ it: await work() }));
    if (found) return found.it;
    this.messages.toast(unsentText(from?.unconfirmed.request()), 4000, { outcome: 'news' });
    throw new Cancelled();
  }

  /** Waits for the lists that a form needs. If it returns false, send nothing: the user has been told why. */
  async ensureLoaded(from: SentForm, ...needed: readonly Needed[]): Promise<boolean> {
    const late = needed.filter(({ list }) => list.state() !== 'ready');
    const load = async ({ list, reload = list.reload }: Needed) => {
      if (!list.pending) await reload?.();
      while (list.pending) await list.pending;
    };
    if (late.length) await this.beforeSending(() => Promise.all(late.map(load)), from);
    const hasNoReply = ({ list }: Needed) => list.state() === 'failed' && !list.isRefused();
    const missing = needed.find((it) => !it.its() && (it.isChosen || hasNoReply(it)));
    if (!missing) return true;
    const isLoaded = missing.list.state() === 'ready';
    const why = isLoaded ? 'could not be found. Choose again.' : 'could not be loaded. Try again.';
    const unsent = unsentText(from.unconfirmed.request());
    this.messages.toast(`${unsent} ${missing.name} ${why}`, 5000, { outcome: 'failure' });
    return false;
  }

  /** Removes the overlay: the user has tapped "Stop waiting", or the session has ended. */
  stopWaiting() {
    for (const { exit } of this.tasks()) exit.abort();
  }
}
