import { Signal, WritableSignal, computed, effect, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Emits whenever a request for data has succeeded. Photos that couldn't be loaded are then requested again. */
export const loads = new Subject<void>();

/**
 * Data that a screen loads from the server, with the state of the request. `Ask.load()` fills it; `<app-load-state>`
 * and `<app-load-note>` tell the user if something is missing or out of date.
 */
export class Loaded<T> {
  readonly value: WritableSignal<T>;
  readonly state = signal<'loading' | 'failed' | 'ready'>('loading');
  /** Whether there is nothing to show: no data has arrived yet, or the server has none. */
  readonly isEmpty = computed(() => {
    const value = this.value();
    return value == null || value === this.initial || (Array.isArray(value) && !value.length);
  });
  /** Whether data is being loaded and there is no older data to show meanwhile. */
  readonly isComing = computed(() => this.isEmpty() && this.state() === 'loading');
  /** Whether there is data, or the server has replied that there is none. If not, screens show a dash, not a 0. */
  readonly isKnown = computed(() => !this.isEmpty() || this.state() === 'ready');
  /** Whether the server has replied to the last request, even if only with an error. */
  readonly answered = signal(false);
  /** Whether the server has refused the last request: trying again doesn't help. */
  readonly isRefused = computed(() => this.state() === 'failed' && this.answered());
  /** Why the last request failed, as a text for the user; empty if there is no reason to show. */
  readonly why = signal('');
  /** The components that show this data, the topmost first. Only one reports a failed request: see `tells()`. */
  readonly tellers = signal<readonly object[]>([]);
  /** Settles once the current request has ended; undefined if there is none. */
  coming?: Promise<void>;
  /** Repeats the last request. */
  again?: () => unknown;
  /** The last request, as a text from `questionOf()`. If the next one differs, `Ask.load()` clears the old value. */
  question?: string;

  /** `kind`: an example of the expected data, such as `[]` for a list. Only needed if `initial` is undefined. */
  constructor(
    private readonly initial: T,
    private readonly kind: unknown = initial,
  ) {
    this.value = signal(initial);
  }

  /** Removes the loaded value. After the user has chosen another town, for example, the old figures would be wrong. */
  clear() {
    this.value.set(this.initial);
    this.state.set('loading');
  }

  /** Whether the server's data has the expected form. A screen for a list can't show a single record, for example. */
  fits(data: unknown): data is T | null {
    if (data === null || data === undefined) return true;
    return typeof data === 'object' && (!this.kind || Array.isArray(data) === Array.isArray(this.kind));
  }

  /** Stores the result of a request: null if the reply had no data, undefined if the request has failed. */
  take(data: T | null | undefined) {
    const isUsable = data !== undefined && this.fits(data);
    if (isUsable) this.value.set(data ?? this.initial);
    this.state.set(isUsable ? 'ready' : 'failed');
    if (isUsable) loads.next();
  }
}

/** Removes a deleted row from a list at once: reloading the list might be slow or fail. */
export const leaveOut = <Row>(list: Loaded<Row[]>, isDeleted: (row: Row) => boolean) =>
  list.value.update((rows) => rows.filter((row) => !isDeleted(row)));

/**
 * Whether the calling component should report that loading has failed. If several components show the same data, only
 * one of them does.
 */
export function tells(loaded: () => Loaded<unknown> | undefined): Signal<boolean> {
  const part = {};
  effect((onCleanup) => {
    const tellers = loaded()?.tellers;
    tellers?.update((all) => [...all, part]);
    onCleanup(() => tellers?.update((all) => all.filter((it) => it !== part)));
  });
  return computed(
    () =>
      loaded()
        ?.tellers()
        .at(loaded()!.isEmpty() ? -1 : 0) === part,
  );
}
