import { computed, linkedSignal, signal } from '@angular/core';
import { Together, Values, wholeGroupsOf } from '../records/changes';
import type { Held } from './form-parts';

/**
 * A record as the user knows it: of each value that they have changed, what stood there before, also after the form was
 * left; of all others what stands there today.
 */
export class Seen implements Held {
  readonly goesAlong = true;
  private readonly kept = signal<Values>({});
  private readonly replaced = linkedSignal({
    source: () => ({
      kept: this.kept(),
      keys: wholeGroupsOf(this.changed(), this.together()),
      today: this.today(),
    }),
    computation: ({ kept, keys, today }, before?: { source: { kept: Values }; value: Values }): Values => {
      const known = before?.source.kept === kept ? before.value : kept;
      const there = keys.filter((key) => key in known || today);
      return Object.fromEntries(there.map((key) => [key, key in known ? known[key] : (today![key] ?? null)]));
    },
    equal: (a, b) => JSON.stringify(a) === JSON.stringify(b),
  });
  readonly record = computed((): Values => ({ ...this.today(), ...this.replaced() }));

  /**
   * `today`: the record as it was loaded last; undefined before that. `changed`: the keys that the user has changed;
   * `together`: those that belong to each other.
   */
  constructor(
    private readonly today: () => Values | undefined,
    readonly changed: () => readonly string[],
    private readonly together: () => Together | undefined = () => undefined,
  ) {}

  /** The user has read what a colleague has made of it. */
  take(now: Values) {
    this.restore(Object.fromEntries(Object.keys(this.replaced()).map((key) => [key, now[key] ?? null])));
  }

  held() {
    return Object.keys(this.replaced()).length ? this.replaced() : undefined;
  }

  restore(kept: unknown) {
    this.kept.set({ ...(kept as Values | undefined) });
  }
}
