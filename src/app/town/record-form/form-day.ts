import { WritableSignal } from '@angular/core';
import { Held } from '@app/providers/forms/form-parts';
import { localDay } from '@app/providers/days';
import { onNewDay } from '@app/ui/shown-day';
import { OpenForm } from './record-form';

/** The day of a form that is for one. What comes back after a restart keeps the day that it was entered for. */
export class FormDay implements Held {
  readonly goesAlong = true;
  private day = localDay();

  constructor(
    private readonly form: WritableSignal<OpenForm>,
    private readonly isBegun: () => boolean,
  ) {
    onNewDay(() => this.restore(), isBegun);
  }

  held() {
    return this.form().on && this.isBegun() ? this.day : undefined;
  }

  restore(kept?: unknown) {
    const day = (kept as string | undefined) ?? localDay();
    const { on } = this.form();
    if (on && day !== this.day) this.form.update((form) => ({ ...form, ...on(day) }));
    this.day = day;
  }
}
