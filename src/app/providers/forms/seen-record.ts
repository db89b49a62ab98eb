import { computed, linkedSignal, signal } from '@angular/core';
import { ValueGroups, Values, wholeGroupsOf } from '../records/changes';
import type { DraftPart } from './form-parts';

/**
 * The record as the user saw it. Before a save, `decideChange()` compares it with the current record, to find
 * colleagues' changes.
 *
 * Example: the user changes a park's name. `SeenRecord` keeps the old name, even if the screen loads another one later.
 */
export class SeenRecord implements DraftPart {
  readonly isFilledByApp = true;
  private readonly restored = signal<Values>({});
  /** The old values of what the user has changed. */
  private readonly replaced = linkedSignal({
    source: () => ({
      restored: this.restored(),
      keys: wholeGroupsOf(this.changed(), this.together()),
      loaded: this.loaded(),
    }),
    computation: (
      { restored, keys, loaded },
      before?: { source: { restored: Values }; value: Values },
    ): Values => {
      const known = before?.source.restored === restored ? before.value : restored;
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
    private readonly together: () => ValueGroups | undefined = () => undefined,
  ) {}

  /** Call it when the user has read a colleague's changes. The app then doesn't ask about them again. */
  take(now: Values) {
    this.restore(Object.fromEntries(Object.keys(this.replaced()).map((key) => [key, now[key] ?? null])));
  }

  toDraft() {
    return Object.keys(this.replaced()).length ? this.replaced() : undefined;
  }

  restore(data: unknown) {
    this.restored.set({ ...(data as Values | undefined) });
  }
}
