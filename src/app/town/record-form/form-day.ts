import { WritableSignal, effect, inject, signal, untracked } from '@angular/core';
import { DraftPart } from '@app/providers/forms/form-parts';
import { Messages } from '@app/providers/messages';
import { formatDate, localDay } from '@app/providers/days';
import { currentDay, onNewDay } from '@app/ui/shown-day';
import type { Field } from '@app/ui/fields/fields';

/** The parts of a `RecordForm` that `FormDay` uses. */
interface DayForm {
  fields?: readonly Field[];
  formForDay?: (day: string) => DayForm;
}

interface DayState {
  day: string;
  entered?: string;
}

/**
 * The day that a form belongs to. A form begun on Monday still belongs to Monday on Tuesday. If the user changes it on
 * Tuesday, `prepareToSend()` asks which day it is for.
 */
export class FormDay implements DraftPart {
  private readonly messages = inject(Messages);
  readonly isFilledByApp = true;
  readInputAsText = () => '';
  private readonly state = signal<DayState>({ day: localDay() });

  constructor(
    private readonly form: WritableSignal<DayForm>,
    private readonly isStarted: () => boolean,
  ) {
    const today = currentDay();
    const keepsDay = () => isStarted() && !this.hasDateField();
    effect(() => {
      today();
      untracked(() => keepsDay() && this.rememberInput());
    });
    onNewDay(() => this.restore(), keepsDay);
  }

  toDraft(): unknown {
    return this.form().formForDay && this.isStarted() ? this.state() : undefined;
  }

  restore(data?: unknown) {
    const { day, entered } = ((!this.hasDateField() && data) || { day: localDay() }) as DayState;
    this.setDay(day, entered);
    this.rememberInput();
  }

  /** Call this before you send the form: it may ask which day the form is for. If it returns false, send nothing. */
  async prepareToSend(): Promise<boolean> {
    const { day, entered } = this.state();
    if (!this.form().formForDay || entered === undefined || entered === this.readInputAsText()) return true;
    const startDay = formatDate(day);
    const question = `You began this on ${startDay}, and have changed it since.`;
    const isToday = await this.messages.confirm('Which day is it for?', question, 'Today', startDay);
    if (isToday !== undefined) this.setDay(isToday ? localDay() : day);
    this.rememberInput();
    return isToday !== undefined;
  }

  isToday(): boolean {
    return this.state().day === localDay();
  }

  private hasDateField(): boolean {
    return !!this.form().fields?.some(({ kind }) => kind === 'date');
  }

  private setDay(day: string, entered?: string) {
    const { formForDay } = this.form();
    if (formForDay && day !== this.state().day) this.form.update((form) => ({ ...form, ...formForDay(day) }));
    this.state.set({ day, entered });
  }

  private rememberInput() {
    const { day, entered = this.readInputAsText() } = this.state();
    if (day !== localDay()) this.state.set({ day, entered });
  }
}
