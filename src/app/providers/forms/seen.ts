import { computed, linkedSignal, signal } from '@angular/core';
import { Together, Values, wholeGroupsOf } from '../records/changes';
import type { Held } from './form-parts';

/**
 * The record as the user saw it. Right before a save, `judge()` compares it with the record at the server: the
 * differences are what colleagues have changed.
 *
 * Example: the user has changed a park's name from "Lake Park" to "Lake Side Park". `Seen` keeps "Lake Park", also in
 * the draft, even if the screen loads another name later. For all values that the user hasn't changed, `Seen` has what
 * was loaded last.
 */
export class Seen implements Held {
  readonly goesAlong = true;
  /** Restored from the draft: the old value of everything that the user had changed. */
  private readonly kept = signal<Values>({});
  /** By key, the old value of everything that the user has changed. */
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

  /**
   * `loaded`: the record as it was loaded last, or undefined. `changed`: the keys that the user has changed.
   * `together`: groups of keys whose values belong together, such as a photo and its location.
   */
  constructor(
    private readonly loaded: () => Values | undefined,
    readonly changed: () => readonly string[],
    private readonly together: () => Together | undefined = () => undefined,
  ) {}

  /** Call it once the user has read a colleague's changes, so that they aren't asked about them again. */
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
