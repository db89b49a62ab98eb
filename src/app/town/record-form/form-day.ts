import { WritableSignal, effect, inject, signal, untracked } from '@angular/core';
import { Held } from '@app/providers/forms/form-parts';
import { Messages } from '@app/providers/messages';
import { localDay, writtenDay } from '@app/providers/days';
import { currentDay, onNewDay } from '@app/ui/shown-day';
import type { Field } from '@app/ui/fields/fields';

/** A form for a day, if it has another one for each: `on` makes that. One that asks for a date is always today's. */
interface DayForm {
  fields?: readonly Field[];
  on?: (day: string) => DayForm;
}

/** `entered`: what the form held when the user left it on that day, or that day was over. */
interface Kept {
  day: string;
  entered?: string;
}

/**
 * The day of a form that is for one. What is entered keeps its day, also after a restart; if the user changes it on a
 * later one, they are asked which of the two it is for.
 */
export class FormDay implements Held {
  private readonly messages = inject(Messages);
  readonly goesAlong = true;
  entered = () => '';
  private readonly its = signal<Kept>({ day: localDay() });

  constructor(
    private readonly form: WritableSignal<DayForm>,
    private readonly isBegun: () => boolean,
  ) {
    const today = currentDay();
    const stays = () => isBegun() && !this.asksForDate();
    effect(() => {
      today();
      untracked(() => stays() && this.stay());
    });
    onNewDay(() => this.restore(), stays);
  }

  held(): unknown {
    return this.form().on && this.isBegun() ? this.its() : undefined;
  }

  restore(kept?: unknown) {
    const { day, entered } = ((!this.asksForDate() && kept) || { day: localDay() }) as Kept;
    this.moveTo(day, entered);
    this.stay();
  }

  /** Whether the user has said which day it is for, if that isn't clear. */
  async settled(): Promise<boolean> {
    const { day, entered } = this.its();
    if (!this.form().on || entered === undefined || entered === this.entered()) return true;
    const began = writtenDay(day);
    const why = `You began this on ${began}, and have changed it since.`;
    const isToday = await this.messages.confirm('Which day is it for?', why, 'Today', began);
    if (isToday !== undefined) this.moveTo(isToday ? localDay() : day);
    this.stay();
    return isToday !== undefined;
  }

  isToday(): boolean {
    return this.its().day === localDay();
  }

  private asksForDate(): boolean {
    return !!this.form().fields?.some(({ kind }) => kind === 'date');
  }

  private moveTo(day: string, entered?: string) {
    const { on } = this.form();
    if (on && day !== this.its().day) this.form.update((form) => ({ ...form, ...on(day) }));
    this.its.set({ day, entered });
  }

  /** What is entered so far belongs to its day, if that is over. */
  private stay() {
    const { day, entered = this.entered() } = this.its();
    if (day !== localDay()) this.its.set({ day, entered });
  }
}
