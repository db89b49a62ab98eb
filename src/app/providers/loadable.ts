import { Signal, WritableSignal, computed, effect, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Emits whenever a `Loadable` has got its data. Photos that failed to load then try again. */
export const loads = new Subject<void>();

/** Data from the server, with the state of its request. `Api.load()` fills it, `<app-load-state>` shows it. */
export class Loadable<T> {
  readonly value: WritableSignal<T>;
  readonly state = signal<'loading' | 'failed' | 'ready'>('loading');
  readonly isEmpty = computed(() => {
    const value = this.value();
    return value == null || value === this.initial || (Array.isArray(value) && !value.length);
  });
  /** Whether the data is loading, and there is none to show yet. */
  readonly isLoading = computed(() => this.isEmpty() && this.state() === 'loading');
  /** While this is false, screens show a dash instead of a 0. */
  readonly isKnown = computed(() => !this.isEmpty() || this.state() === 'ready');
  /** Whether the server has replied to the last request, even with an error. */
  readonly answered = signal(false);
  /** Whether the server has refused the last request: trying again doesn't help. */
  readonly isRefused = computed(() => this.state() === 'failed' && this.answered());
  /** Why the last request failed, as a text for the user. */
  readonly error = signal('');
  readonly tellers = signal<readonly object[]>([]);
  pending?: Promise<void>;
  reload?: () => unknown;
  /** The last request, as a text. If the next one differs, `Api.load()` first removes the old data. */
  requestKey?: string;

  /** If the data is a list but `initial` is undefined, pass `[]` as `kind`. */
  constructor(
    private readonly initial: T,
    private readonly kind: unknown = initial,
  ) {
    this.value = signal(initial);
  }

  clear() {
    this.value.set(this.initial);
    this.state.set('loading');
  }

  /** Whether the data has the expected form: a list or a single record. */
  fits(data: unknown): data is T | null {
    if (data === null || data === undefined) return true;
    return typeof data === 'object' && (!this.kind || Array.isArray(data) === Array.isArray(this.kind));
  }

  /** Stores what the server has sent. Pass null if there is no data, undefined after a failure. */
  setData(data: T | null | undefined) {
    const isUsable = data !== undefined && this.fits(data);
    if (isUsable) this.value.set(data ?? this.initial);
    this.state.set(isUsable ? 'ready' : 'failed');
    if (isUsable) loads.next();
  }
}

/** Removes a deleted row at once: reloading the list might be slow or fail. */
export const removeRows = <Row>(list: Loadable<Row[]>, isDeleted: (row: Row) => boolean) =>
  list.value.update((rows) => rows.filter((row) => !isDeleted(row)));

/** Whether this component should report a failed load. If several show the same data, only one does. */
export function tells(loaded: () => Loadable<unknown> | undefined): Signal<boolean> {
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
