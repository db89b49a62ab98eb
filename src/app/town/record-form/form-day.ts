import { WritableSignal, effect, inject, signal, untracked } from '@angular/core';
import { DraftPart } from '@app/providers/forms/form-parts';
import { Messages } from '@app/providers/messages';
import { formatDate, localDay } from '@app/providers/days';
import { currentDay, onNewDay } from '@app/ui/shown-day';
import type { Field } from '@app/ui/fields/fields';

/** The parts of a `RecordForm` that `FormDay` uses. */
interface DayForm {
  fields?: readonly Field[];
  on?: (day: string) => DayForm;
}

interface DayState {
  day: string;
  entered?: string;
}

/**
 * The day that a form belongs to. A form begun on Monday still belongs to Monday on Tuesday. If the user changes it on
 * Tuesday, `readyToSend()` asks which day it is for.
 */
export class FormDay implements DraftPart {
  private readonly messages = inject(Messages);
  readonly isFilledByApp = true;
  entered = () => '';
  private readonly state = signal<DayState>({ day: localDay() });

  constructor(
    private readonly form: WritableSignal<DayForm>,
    private readonly isBegun: () => boolean,
  ) {
    const today = currentDay();
    const keepsDay = () => isBegun() && !this.asksForDate();
    effect(() => {
      today();
      untracked(() => keepsDay() && this.noteInput());
    });
    onNewDay(() => this.restore(), keepsDay);
  }

  toDraft(): unknown {
    return this.form().on && this.isBegun() ? this.state() : undefined;
  }

  restore(data?: unknown) {
    const { day, entered } = ((!this.asksForDate() && data) || { day: localDay() }) as DayState;
    this.moveTo(day, entered);
    this.noteInput();
  }

  /** Call this before you send the form: it may ask which day the form is for. If it returns false, send nothing. */
  async readyToSend(): Promise<boolean> {
    const { day, entered } = this.state();
    if (!this.form().on || entered === undefined || entered === this.entered()) return true;
    const began = formatDate(day);
    const why = `You began this on ${began}, and have changed it since.`;
    const isToday = await this.messages.confirm('Which day is it for?', why, 'Today', began);
    if (isToday !== undefined) this.moveTo(isToday ? localDay() : day);
    this.noteInput();
    return isToday !== undefined;
  }

  isToday(): boolean {
    return this.state().day === localDay();
  }

  private asksForDate(): boolean {
    return !!this.form().fields?.some(({ kind }) => kind === 'date');
  }

  private moveTo(day: string, entered?: string) {
    const { on } = this.form();
    if (on && day !== this.state().day) this.form.update((form) => ({ ...form, ...on(day) }));
    this.state.set({ day, entered });
  }

  private noteInput() {
    const { day, entered = this.entered() } = this.state();
    if (day !== localDay()) this.state.set({ day, entered });
  }
}
