import { Component, computed, input, model, output, signal } from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { SheetComponent } from '../sheet/sheet.component';

addIcons({ calendarOutline });

/**
 * A day, `YYYY-MM-DD` on the device's own calendar, for `[formField]` or `[(value)]`. It counts as soon as
 * it is tapped; "OK" and "Reset" close the calendar.
 */
@Component({
  selector: 'app-day-picker',
  imports: [FieldButtonComponent, IonButton, IonDatetime, SheetComponent],
  templateUrl: './day-picker.component.html',
  styleUrl: './day-picker.component.css',
})
export class DayPickerComponent implements FormValueControl<string> {
  readonly value = model('');
  readonly label = input('');
  /** How the day is written. */
  readonly format = input('d/M/yyyy');
  /** The earliest and the latest day. */
  readonly min = input<string>();
  readonly max = input<string>();
  /** The day that "Reset" goes back to. */
  readonly initial = input('');

  readonly touch = output();
  /** "OK" was tapped, or "Reset" was. */
  readonly confirmed = output();
  readonly restored = output();

  protected readonly text = computed(() => this.value() && format(parseISO(this.value()), this.format()));
  protected readonly open = signal(false);

  protected take(value: string | string[] | null | undefined) {
    if (typeof value === 'string') this.value.set(value.slice(0, 10));
  }

  protected close(button: 'confirmed' | 'restored') {
    if (button === 'restored') this.value.set(this.initial());
    this.open.set(false);
    this[button].emit();
  }
}
