import { Injectable, computed, inject, signal, untracked } from '@angular/core';
import { unsentText } from './api-service/replies';
import { Session } from './api-service/session';
import { Loadable } from './loadable';
import { Messages } from './messages';
import { Cancelled } from './cancelled';

/** A value that a form needs from a list, such as the road of a drain. */
export interface RequiredList {
  /** the value's name in messages, such as "The road" */
  name: string;
  list: Loadable<unknown>;
  /** returns the value from the list, such as the chosen road; undefined if it isn't there */
  findValue: () => unknown;
  /** whether the form can't be sent without this value */
  mustBeFound?: boolean;
  /** reloads the list. Default: repeats the last request */
  reload?: () => unknown;
}

/** What the overlay needs to know about the form that is to be sent. */
interface SentForm {
  readonly requestTracker: { readonly unconfirmedRequest: () => unknown };
  readonly isClosed?: () => boolean;
}

interface OverlayOptions {
  /** The text on the overlay, such as "Logging out". */
  text?: string;
  /** Whether the user can go on typing under the overlay. */
  allowsTyping?: boolean;
  /** Whether the user can go back while they wait. */
  allowsBack?: boolean;
  /** Aborted when the form closes. The overlay then disappears. */
  formClosedSignal?: AbortSignal;
}

/**
 * Shows the loading overlay while the user waits, such as for the reply to a save.
 *
 * - `showDuring()` shows it while a promise is pending.
 * - `waitBeforeSending()` waits for what a form needs, such as the user's location.
 * - `ensureLoaded()` waits for the lists that a form needs.
 *
 * The overlay stays until the last of these has ended. After 10 s it offers "Stop waiting", which ends them all. See
 * docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class LoadingOverlay {
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly tasks = signal<readonly (OverlayOptions & { stopController: AbortController })[]>([]);
  readonly isShown = computed(() => this.tasks().length > 0);
  /** Whether the overlay also blocks the keyboard. Text typed during a save would be lost. */
  readonly blocksKeyboard = computed(() => this.tasks().some((it) => !it.allowsTyping));
  /** Whether the overlay also prevents going back. */
  readonly blocksBack = computed(() => this.tasks().some((it) => !it.allowsBack));
  readonly text = computed(() => this.tasks().findLast((it) => it.text)?.text);

  /** Aborts when the user taps "Stop waiting". Undefined while no overlay is shown. */
  get stopSignal(): AbortSignal | undefined {
    return untracked(this.tasks).at(-1)?.stopController.signal;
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
    if (options?.formClosedSignal?.aborted) return undefined;
    const stopController = new AbortController();
    options?.formClosedSignal?.addEventListener('abort', () => stopController.abort());
    const task = { ...options, stopController };
    this.tasks.update((all) => [...all, task]);
    const stopped = new Promise<undefined>((resolve) =>
      stopController.signal.addEventListener('abort', () => resolve(undefined)),
    );
    try {
      return await this.session.cancelIfEnded(Promise.race([stopped, work(stopController.signal)]));
    } finally {
      this.tasks.update((all) => all.filter((it) => it !== task));
    }
  }

  /**
   * Waits for something that a form needs, such as the user's location. If the user stops waiting, tells them that
   * nothing was sent, and throws `Cancelled`.
   */
  async waitBeforeSending<T>(work: () => Promise<T>, form?: SentForm): Promise<T> {
    if (form?.isClosed?.()) throw new Cancelled();
    const result = await this.showDuring(async () => ({ it: await work() }));
    if (result) return result.it;
    this.messages.toast(unsentText(form?.requestTracker.unconfirmedRequest()), 4000, { outcome: 'news' });
    throw new Cancelled();
  }

  /** Waits for the lists that a form needs. If it returns false, send nothing: the user has been told why. */
  async ensureLoaded(form: SentForm, ...requiredLists: readonly RequiredList[]): Promise<boolean> {
    const listsToLoad = requiredLists.filter(({ list }) => list.state() !== 'ready');
    const load = async ({ list, reload = list.reload }: RequiredList) => {
      if (!list.pendingRequest) await reload?.();
      while (list.pendingRequest) await list.pendingRequest;
    };
    if (listsToLoad.length) await this.waitBeforeSending(() => Promise.all(listsToLoad.map(load)), form);
    const hasNoReply = ({ list }: RequiredList) => list.state() === 'failed' && !list.isRefused();
    const missing = requiredLists.find((it) => !it.findValue() && (it.mustBeFound || hasNoReply(it)));
    if (!missing) return true;
    const isLoaded = missing.list.state() === 'ready';
    const why = isLoaded ? 'could not be found. Choose again.' : 'could not be loaded. Try again.';
    const unsentMessage = unsentText(form.requestTracker.unconfirmedRequest());
    this.messages.toast(`${unsentMessage} ${missing.name} ${why}`, 5000, { outcome: 'failure' });
    return false;
  }

  /** Removes the overlay: the user has tapped "Stop waiting", or the session has ended. */
  stopWaiting() {
    for (const { stopController } of this.tasks()) stopController.abort();
  }
}
