import { Component, computed, inject, input, output } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { chevronForward, walk } from 'ionicons/icons';
import { Loaded } from '../../../providers/loaded';
import {
  CommissionerVisitRow,
  VISIT_CLASSES,
  isTownCommissioner,
  isZonalCommissioner,
  visitClasses,
} from '../../../town/visit-classes';
import { Figure, FigureCardsComponent } from '../../../ui/figure-cards/figure-cards.component';
import { NotLoadedComponent } from '../not-loaded/not-loaded.component';

addIcons({ chevronForward, walk });

/** In the order of the visit classes. */
const LABELS = [
  'Total ULBs/Zones',
  'Visited',
  'Not Visited',
  'Leave / Exception',
  'Before 6:30 AM',
  'After 6:30 AM',
  'After 10:00 AM',
];

/** Today's field visits of the commissioners. Each figure leads to those it counts. */
@Component({
  selector: 'app-field-visits',
  imports: [FigureCardsComponent, IonCard, IonIcon, NotLoadedComponent],
  template: `
    <ion-card>
      <button type="button" (click)="gotoFieldVisit()">
        <ion-icon name="walk" aria-hidden="true" />
        Commissioner Field Visit
        <ion-icon name="chevron-forward" aria-hidden="true" />
      </button>
      @if (visits().state() !== 'failed' || visits().value().length) {
        <app-figure-cards [figures]="figures().slice(0, 4)" [columns]="4" [loading]="isLoading()" />
        <app-figure-cards [figures]="figures().slice(4)" [loading]="isLoading()" />
      }
      @if (visits().state() === 'failed') {
        <app-not-loaded (again)="again.emit()" />
      }
    </ion-card>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: 8px 16px;
      font: inherit;
      font-size: 1.0625rem;
      font-weight: 700;
      color: var(--app-ink);
      background: none;
    }
    ion-icon {
      font-size: 1.375rem;
      color: var(--ion-color-primary);
    }
    ion-icon:last-child {
      margin-left: auto;
      font-size: 1.125rem;
      color: var(--app-ink-soft);
    }
    app-figure-cards {
      padding: 0 4px 6px;
    }
  `,
})
export class FieldVisitsComponent {
  private readonly nav = inject(NavController);

  readonly visits = input.required<Loaded<CommissionerVisitRow[]>>();
  readonly again = output();

  protected readonly isLoading = computed(
    () => this.visits().state() === 'loading' && !this.visits().value().length,
  );

  protected readonly figures = computed(() => {
    const rows = this.visits().value();
    const classes = rows.flatMap((row) => visitClasses(row));
    const commissioners = `${rows.filter(isTownCommissioner).length}/${rows.filter(isZonalCommissioner).length}`;
    return VISIT_CLASSES.map((wanted, i): Figure => ({
      label: LABELS[i],
      value: wanted === 'all' ? commissioners : classes.filter((one) => one === wanted).length,
      tap: () => this.gotoFieldVisit(i + 1),
    }));
  });

  protected gotoFieldVisit(card?: number) {
    this.nav.navigateRoot('/app/tabs/commisioners/field/visit/state-wise', { state: { card } });
  }
}
