import { computed, linkedSignal, signal } from '@angular/core';
import { ValueGroups, Values, addGroupedKeys } from '../records/changes';
import type { DraftPart } from './form-parts';

/**
 * The record as the user saw it. Before a save, `decideChange()` compares it with the current record, to find
 * colleagues' changes.
 *
 * Example: the user changes a park's name. `SeenRecord` keeps the old name, even if the screen loads another one later.
 */
export class SeenRecord implements DraftPart {
  readonly isFilledByApp = true;
  private readonly restoredValues = signal<Values>({});
  /** The old values of what the user has changed. */
  private readonly oldValues = linkedSignal({
    source: () => ({
      restoredValues: this.restoredValues(),
      keys: addGroupedKeys(this.changedKeys(), this.valueGroups()),
      loadedValues: this.loadedValues(),
    }),
    computation: (
      { restoredValues, keys, loadedValues },
      previous?: { source: { restoredValues: Values }; value: Values },
    ): Values => {
      const known = previous?.source.restoredValues === restoredValues ? previous.value : restoredValues;
      const available = keys.filter((key) => key in known || loadedValues);
      return Object.fromEntries(
        available.map((key) => [key, key in known ? known[key] : (loadedValues![key] ?? null)]),
      );
    },
    equal: (a, b) => JSON.stringify(a) === JSON.stringify(b),
  });
  readonly values = computed((): Values => ({ ...this.loadedValues(), ...this.oldValues() }));

  constructor(
    private readonly loadedValues: () => Values | undefined,
    readonly changedKeys: () => readonly string[],
    private readonly valueGroups: () => ValueGroups | undefined = () => undefined,
  ) {}

  /** Call it when the user has read a colleague's changes. The app then doesn't ask about them again. */
  markAsSeen(latestValues: Values) {
    this.restore(
      Object.fromEntries(Object.keys(this.oldValues()).map((key) => [key, latestValues[key] ?? null])),
    );
  }

  toDraft() {
    return Object.keys(this.oldValues()).length ? this.oldValues() : undefined;
  }

  restore(data: unknown) {
    this.restoredValues.set({ ...(data as Values | undefined) });
  }
}
