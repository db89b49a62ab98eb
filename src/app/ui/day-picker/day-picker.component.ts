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
import { DateFormat, formatDate, localDay } from '@app/providers/days';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { SheetComponent } from '../sheet/sheet.component';

addIcons({ calendarOutline });

/**
 * A field to choose a date such as `2026-12-05` in a calendar, for `[formField]` or `[(value)]`.
 *
 * With the attribute `asFilter`, the value changes only after "OK", so that it matches the data on the screen:
 * `<app-day-picker asFilter [(value)]="day" (confirmed)="load()" />`.
 */
@Component({
  selector: 'app-day-picker',
  imports: [FieldButtonComponent, IonButton, IonDatetime, SheetComponent],
  templateUrl: './day-picker.component.html',
  styleUrl: './day-picker.component.css',
  host: { '[class.line]': 'asFilter()' },
})
export class DayPickerComponent implements FormValueControl<string> {
  readonly value = model('');
  readonly label = input('');
  readonly heading = input('');
  readonly asFilter = input(false, { transform: booleanAttribute });
  readonly format = input<DateFormat>('day');
  readonly min = input<string>();
  readonly max = input<string>();
  /** With `asFilter`: the day that "Reset" selects. 0 is today, 1 is yesterday. */
  readonly defaultDaysAgo = input(0);
  /** Without `asFilter`: the date that "Reset" selects. Default: none. */
  readonly defaultDay = input<string>();
  /** With a `defaultDay`, the user has to tap "OK" after a day, unless this is set. */
  readonly confirmsAtOnce = input<boolean>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);

  readonly touch = output();
  readonly confirmed = output();
  /** Emits when the user taps "Reset". */
  readonly resetTapped = output();

  protected readonly open = signal(false);
  protected readonly selectedDay = linkedSignal(() =>
    this.open() ? this.clamp(this.value()) : this.value(),
  );
  protected readonly text = computed(() => formatDate(this.selectedDay(), this.format()));

  protected selectDay(day: string | string[] | null | undefined) {
    if (typeof day !== 'string') return;
    this.selectedDay.set(day.slice(0, 10));
    if (!this.asFilter() && (!this.defaultDay() || this.confirmsAtOnce())) this.value.set(this.selectedDay());
  }

  confirm() {
    // Without a selected date, the calendar highlights today. So "OK" chooses today.
    this.value.set(this.selectedDay() || this.clamp(localDay()));
    this.open.set(false);
    this.confirmed.emit();
  }

  protected resetDay() {
    if (this.asFilter()) {
      this.selectedDay.set(localDay(this.defaultDaysAgo()));
    } else {
      this.value.set(this.defaultDay() ?? '');
      this.open.set(false);
    }
    this.resetTapped.emit();
  }

  private clamp(day: string): string {
    const [min, max] = [this.min(), this.max()];
    if (day && min && day < min) return min;
    return day && max && day > max ? max : day;
  }

  protected onClose() {
    this.selectedDay.set(this.value());
    this.touch.emit();
  }
}
