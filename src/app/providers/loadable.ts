import { Signal, WritableSignal, computed, effect, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Emits whenever a `Loadable` has got its data. Photos that failed to load then try again. */
export const dataLoaded$ = new Subject<void>();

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
  readonly hasReply = signal(false);
  /** Whether the server has refused the last request: trying again doesn't help. */
  readonly isRefused = computed(() => this.state() === 'failed' && this.hasReply());
  /** Why the last request failed, as a text for the user. */
  readonly error = signal('');
  readonly errorReporters = signal<readonly object[]>([]);
  pendingRequest?: Promise<void>;
  reload?: () => unknown;
  /** The last request, as a text. If the next one differs, `Api.load()` first removes the old data. */
  requestKey?: string;

  /** If the data is a list but `initial` is undefined, pass `[]` as `exampleData`. */
  constructor(
    private readonly initial: T,
    private readonly exampleData: unknown = initial,
  ) {
    this.value = signal(initial);
  }

  clear() {
    this.value.set(this.initial);
    this.state.set('loading');
  }

  /** Whether the data has the expected form: a list or a single record. */
  isExpectedData(data: unknown): data is T | null {
    if (data === null || data === undefined) return true;
    return (
      typeof data === 'object' &&
      (!this.exampleData || Array.isArray(data) === Array.isArray(this.exampleData))
    );
  }

  /** Stores what the server has sent. Pass null if there is no data, undefined after a failure. */
  setData(data: T | null | undefined) {
    const isUsable = data !== undefined && this.isExpectedData(data);
    if (isUsable) this.value.set(data ?? this.initial);
    this.state.set(isUsable ? 'ready' : 'failed');
    if (isUsable) dataLoaded$.next();
  }
}

/** Removes a deleted row at once: reloading the list might be slow or fail. */
export const removeRows = <Row>(list: Loadable<Row[]>, isDeleted: (row: Row) => boolean) =>
  list.value.update((rows) => rows.filter((row) => !isDeleted(row)));

/** Whether this component should report a failed load. If several show the same data, only one does. */
export function shouldReportError(loadable: () => Loadable<unknown> | undefined): Signal<boolean> {
  const component = {};
  effect((onCleanup) => {
    const reporters = loadable()?.errorReporters;
    reporters?.update((all) => [...all, component]);
    onCleanup(() => reporters?.update((all) => all.filter((it) => it !== component)));
  });
  return computed(
    () =>
      loadable()
        ?.errorReporters()
        .at(loadable()!.isEmpty() ? -1 : 0) === component,
  );
}
