import {
  Component,
  booleanAttribute,
  computed,
  input,
  linkedSignal,
  model,
  output,
  signal,
} from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { addIcons } from '@app/providers/icons';
import calendarOutline from '@icons/calendar-outline.svg';
import { DayForm, localDay, writtenDay } from '@app/providers/days';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { SheetComponent } from '../sheet/sheet.component';

addIcons({ calendarOutline });

/**
 * A day, `YYYY-MM-DD` on the device's own calendar, for `[formField]` or `[(value)]`. It counts as soon as
 * it is tapped; "OK" and "Reset" close the calendar.
 *
 * As a `line` it is the day that a screen shows: `<app-day-picker line [(value)]="day" (confirmed)="load()" />`.
 * There only "OK" counts, so that the day always belongs to the rows below it; so it is where a day is `usual`, unless
 * it counts `atOnce`.
 */
@Component({
  selector: 'app-day-picker',
  imports: [FieldButtonComponent, IonButton, IonDatetime, SheetComponent],
  templateUrl: './day-picker.component.html',
  styleUrl: './day-picker.component.css',
  host: { '[class.line]': 'line()' },
})
export class DayPickerComponent implements FormValueControl<string> {
  readonly value = model('');
  readonly label = input('');
  /** Stands above the calendar, if not the label. */
  readonly heading = input('');
  readonly line = input(false, { transform: booleanAttribute });
  /** How the day is written. */
  readonly format = input<DayForm>('day');
  /** The earliest and the latest day. */
  readonly min = input<string>();
  readonly max = input<string>();
  /** Which day "Reset" picks in a line: 0 is today, 1 yesterday. Elsewhere it leaves none, or this one. */
  readonly daysAgo = input(0);
  readonly usual = input<string>();
  readonly atOnce = input<boolean>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);

  readonly touch = output();
  /** "OK" was tapped, or "Reset" was. */
  readonly confirmed = output();
  readonly restored = output();

  protected readonly open = signal(false);
  /** What the calendar shows as chosen, once it is open. */
  protected readonly picked = linkedSignal(() => (this.open() ? this.inReach(this.value()) : this.value()));
  protected readonly text = computed(() => writtenDay(this.picked(), this.format()));

  protected take(day: string | string[] | null | undefined) {
    if (typeof day !== 'string') return;
    this.picked.set(day.slice(0, 10));
    if (!this.line() && (!this.usual() || this.atOnce())) this.value.set(this.picked());
  }

  confirm() {
    // An empty calendar points at today.
    this.value.set(this.picked() || this.inReach(localDay()));
    this.open.set(false);
    this.confirmed.emit();
  }

  protected restore() {
    if (this.line()) {
      this.picked.set(localDay(this.daysAgo()));
    } else {
      this.value.set(this.usual() ?? '');
      this.open.set(false);
    }
    this.restored.emit();
  }

  private inReach(day: string): string {
    const [min, max] = [this.min(), this.max()];
    if (day && min && day < min) return min;
    return day && max && day > max ? max : day;
  }

  protected closed() {
    this.picked.set(this.value());
    this.touch.emit();
  }
}
