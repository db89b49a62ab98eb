import { Signal, WritableSignal, computed, effect, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Tells each time that something was loaded. */
export const loads = new Subject<void>();

/** What a screen loads: the value, and how far it is. */
export class Loaded<T> {
  readonly value: WritableSignal<T>;
  readonly state = signal<'loading' | 'failed' | 'ready'>('loading');
  /** Whether there is nothing to show, yet or at all. */
  readonly isEmpty = computed(() => {
    const value = this.value();
    return value == null || value === this.initial || (Array.isArray(value) && !value.length);
  });
  /** Nothing to show yet: the first value is on its way. */
  readonly isComing = computed(() => this.isEmpty() && this.state() === 'loading');
  /** Whether it can be counted: a dash stands for a number that isn't known. */
  readonly isKnown = computed(() => !this.isEmpty() || this.state() === 'ready');
  /** Whether the server has answered the last load. */
  readonly answered = signal(false);
  /** Whether the server has refused it: another try brings no more. */
  readonly isRefused = computed(() => this.state() === 'failed' && this.answered());
  /** Why the last load failed, if there is more to say than that. */
  readonly why = signal('');
  /** The parts of the screen that say whether it has failed, the topmost first. */
  readonly tellers = signal<readonly object[]>([]);
  /** Settles once the load that is under way has ended. */
  coming?: Promise<void>;
  /** Loads it once more, as it was loaded last. */
  again?: () => unknown;
  /** What was asked for last. */
  question?: string;

  /** `kind` tells what is expected where the first value doesn't: `[]` for a list. */
  constructor(
    private readonly initial: T,
    private readonly kind: unknown = initial,
  ) {
    this.value = signal(initial);
  }

  /** Forgets what was loaded, so that nothing old stands under a new choice. */
  clear() {
    this.value.set(this.initial);
    this.state.set('loading');
  }

  /** Whether it can be the value: what screens are made for is a list or a record, and stays one. */
  fits(data: unknown): data is T | null {
    if (data === null || data === undefined) return true;
    return typeof data === 'object' && (!this.kind || Array.isArray(data) === Array.isArray(this.kind));
  }

  /** Takes what a load brought: null is a reply without data, undefined none. */
  take(data: T | null | undefined) {
    const came = data !== undefined && this.fits(data);
    if (came) this.value.set(data ?? this.initial);
    this.state.set(came ? 'ready' : 'failed');
    if (came) loads.next();
  }
}

/** Takes out of a list what was deleted: it may not be loaded again so soon. */
export const leaveOut = <Row>(list: Loaded<Row[]>, isIt: (row: Row) => boolean) =>
  list.value.update((rows) => rows.filter((row) => !isIt(row)));

/**
 * Several parts of a screen may show the same load. Tells whether this one has to say how that ended: the topmost, or
 * the last while there is no value.
 */
export function tells(of: () => Loaded<unknown> | undefined): Signal<boolean> {
  const part = {};
  effect((onCleanup) => {
    const tellers = of()?.tellers;
    tellers?.update((all) => [...all, part]);
    onCleanup(() => tellers?.update((all) => all.filter((it) => it !== part)));
  });
  return computed(
    () =>
      of()
        ?.tellers()
        .at(of()!.isEmpty() ? -1 : 0) === part,
  );
}
