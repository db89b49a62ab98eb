import { Component, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Loadable } from '@app/providers/loadable';
import { DayPickerComponent } from '../day-picker/day-picker.component';
import { Figure, FigureCardsComponent } from '../figure-cards/figure-cards.component';
import { LoadNoteComponent } from '../load-state/load-note.component';

addIcons({ refresh });

/** A card with totals, and above it a field to choose the day. */
@Component({
  selector: 'app-day-figures',
  imports: [DayPickerComponent, FigureCardsComponent, IonButton, IonCard, IonIcon, LoadNoteComponent],
  template: `
    @if (day(); as shown) {
      <app-day-picker
        #picker
        asFilter
        [defaultDaysAgo]="defaultDaysAgo()"
        [max]="max()"
        [value]="shown"
        (valueChange)="day.set($event)"
        (confirmed)="confirmed.emit()"
        (resetTapped)="resetsAtOnce() && picker.confirm()"
      />
    }
    <ion-card>
      <header>
        <h2>{{ heading() }}</h2>
        <ion-button fill="clear" aria-label="Refresh" (click)="refreshed.emit()">
          <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
        </ion-button>
      </header>
      <app-load-note [loadable]="loadable()" />
      <app-figure-cards [figures]="figures()" [isLoading]="loadable().isLoading()" />
    </ion-card>
  `,
  styles: `
    ion-card {
      padding: 0 4px 8px;
    }
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding-inline-start: 12px;
    }
    h2 {
      margin: 0;
      font-size: min(1.125rem, 1.6rem / var(--app-zoom));
      font-weight: 700;
    }
  `,
})
export class DayFiguresComponent {
  readonly day = model<string>();
  /** The day that "Reset" selects: 0 is today, 1 is yesterday. */
  readonly defaultDaysAgo = input(0);
  readonly max = input<string>();
  /** Whether "Reset" also confirms the day, without a tap on "OK". */
  readonly resetsAtOnce = input<boolean>();
  readonly heading = input.required<string>();
  readonly figures = input.required<readonly Figure[]>();
  readonly loadable = input.required<Loadable<unknown>>();

  /** Emits when the user has confirmed a day. Load the day's figures then. */
  readonly confirmed = output();
  readonly refreshed = output();
}
