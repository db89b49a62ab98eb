import { computed, linkedSignal, signal } from '@angular/core';
import { Together, Values, wholeGroupsOf } from '../records/changes';
import type { Held } from './form-parts';

/**
 * The record as the user saw it. Before a save, `judge()` compares it with the current record, to find colleagues'
 * changes.
 *
 * Example: the user changes a park's name. `Seen` keeps the old name, even if the screen loads another one later.
 */
export class Seen implements Held {
  readonly goesAlong = true;
  private readonly kept = signal<Values>({});
  /** The old values of what the user has changed. */
  private readonly replaced = linkedSignal({
    source: () => ({
      kept: this.kept(),
      keys: wholeGroupsOf(this.changed(), this.together()),
      today: this.loaded(),
    }),
    computation: (
      { kept, keys, today: loaded },
      before?: { source: { kept: Values }; value: Values },
    ): Values => {
      const known = before?.source.kept === kept ? before.value : kept;
      const available = keys.filter((key) => key in known || loaded);
      return Object.fromEntries(
        available.map((key) => [key, key in known ? known[key] : (loaded![key] ?? null)]),
      );
    },
    equal: (a, b) => JSON.stringify(a) === JSON.stringify(b),
  });
  readonly record = computed((): Values => ({ ...this.loaded(), ...this.replaced() }));

  constructor(
    private readonly loaded: () => Values | undefined,
    readonly changed: () => readonly string[],
    private readonly together: () => Together | undefined = () => undefined,
  ) {}

  /** Call it when the user has read a colleague's changes. The app then doesn't ask about them again. */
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
