import { WritableSignal, computed, signal } from '@angular/core';

/** What a screen loads: the value, and how far it is. */
export class Loaded<T> {
  readonly value: WritableSignal<T>;
  readonly state = signal<'loading' | 'failed' | 'ready'>('loading');
  /** Whether there is nothing to show, yet or at all. */
  readonly isEmpty = computed(() => {
    const value = this.value();
    return value == null || (Array.isArray(value) && !value.length);
  });
  /** Nothing to show yet: the first value is on its way. */
  readonly isComing = computed(() => this.isEmpty() && this.state() === 'loading');
  /** Whether it can be counted: a dash stands for a number that isn't known. */
  readonly isKnown = computed(() => !this.isEmpty() || this.state() === 'ready');
  /** Loads it once more, as it was loaded last. */
  again?: () => unknown;
  /** What was asked for last. */
  asked?: string;

  constructor(private readonly initial: T) {
    this.value = signal(initial);
  }

  /** Forgets what was loaded, so that nothing old stands under a new choice. */
  clear() {
    this.value.set(this.initial);
    this.state.set('loading');
  }

  /** Takes what a load brought: null is a reply without data, undefined none. */
  take(data: T | null | undefined) {
    if (data !== undefined) this.value.set(data ?? this.initial);
    this.state.set(data === undefined ? 'failed' : 'ready');
  }
}
