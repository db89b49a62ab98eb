import { Component, computed, input, linkedSignal, model } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import chevronBack from '@icons/chevron-back.svg';
import chevronForward from '@icons/chevron-forward.svg';
import { formatDate, localDay } from '@app/providers/days';
import { Mark, MarkedDay, MarkedDaysComponent } from './marked-days.component';
import { daysOf, shiftMonth } from './months';

addIcons({ chevronBack, chevronForward });

/** A calendar with marked days, one month at a time. */
@Component({
  selector: 'app-month-calendar',
  imports: [IonButton, IonIcon, MarkedDaysComponent],
  template: `
    <div class="month">
      <ion-button
        fill="clear"
        aria-label="Month before"
        [disabled]="month() <= earliest()"
        (click)="month.set(shiftMonth(month(), -1))"
      >
        <ion-icon slot="icon-only" name="chevron-back" aria-hidden="true" />
      </ion-button>
      <strong aria-live="polite">{{ title() }}</strong>
      <ion-button
        fill="clear"
        aria-label="Month after"
        [disabled]="!!latest() && month() >= latest()"
        (click)="month.set(shiftMonth(month(), 1))"
      >
        <ion-icon slot="icon-only" name="chevron-forward" aria-hidden="true" />
      </ion-button>
    </div>
    <app-marked-days [daysPerLine]="7" [days]="days()" [legend]="legend()">
      <div class="weekdays" aria-hidden="true">
        @for (day of weekdayNames; track day) {
          <span>{{ day }}</span>
        }
      </div>
    </app-marked-days>
  `,
  styles: `
    :host {
      display: block;
    }
    .month {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
    .weekdays {
      display: grid;
      grid-template-columns: repeat(7, minmax(0, 1fr));
      gap: 4px;
      margin-bottom: 4px;
      text-align: center;
      font-size: min(0.9375rem, 4.5vw / var(--app-zoom));
      color: var(--app-ink-soft);
    }
  `,
})
export class MonthCalendarComponent {
  /** The marks of the days, by date: `{ '2026-12-05': … }`. */
  readonly marks = input.required<Readonly<Record<string, Mark>>>();
  readonly legend = input.required<readonly Mark[]>();
  /** The earliest and latest month that can be opened, such as `2022-01`. */
  readonly earliest = input('');
  readonly latest = input('');
  /** The selected date, `''` if there is none yet, or undefined if days can't be selected. */
  readonly selectedDay = model<string>();

  protected readonly weekdayNames = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'];
  protected readonly shiftMonth = shiftMonth;
  protected readonly month = linkedSignal(() => {
    const month = (this.selectedDay() || localDay()).slice(0, 7);
    return this.latest() && this.latest() < month ? this.latest() : month;
  });
  protected readonly title = computed(() => formatDate(`${this.month()}-01`, 'month'));
  protected readonly days = computed((): MarkedDay[] =>
    daysOf(this.month()).map((date) => ({
      text: date && String(Number(date.slice(8))),
      mark: this.marks()[date],
      onTap:
        this.selectedDay() !== undefined && this.marks()[date] ? () => this.selectedDay.set(date) : undefined,
      isSelected: !!date && date === this.selectedDay(),
    })),
  );
}
