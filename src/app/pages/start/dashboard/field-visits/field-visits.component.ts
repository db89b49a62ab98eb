import { Component, computed, inject, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import walk from '@icons/walk.svg';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { CommissionerVisitRow, createVisitFigures } from '@app/town/visit-classes';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';

addIcons({ walk });

/** A card with the number of today's field visits by commissioners. */
@Component({
  selector: 'app-field-visits',
  imports: [UI_COMPONENTS],
  template: `
    <ion-card>
      <app-card-part
        whole
        heading="Commissioner Field Visit"
        icon="walk"
        [loadable]="visits()"
        (opened)="gotoFieldVisit()"
      >
        <app-figure-cards [figures]="figures().slice(0, 4)" [isLoading]="visits().isLoading()" />
        <app-figure-cards [figures]="figures().slice(4)" [isLoading]="visits().isLoading()" />
      </app-card-part>
    </ion-card>
  `,
})
export class FieldVisitsComponent {
  private readonly screens = inject(Screens);

  readonly visits = input.required<Loadable<CommissionerVisitRow[]>>();

  protected readonly figures = computed(() =>
    createVisitFigures(this.visits().value()).map(({ label, value }, i): Figure => ({
      label,
      value,
      onTap: () => this.gotoFieldVisit(i + 1),
    })),
  );

  protected gotoFieldVisit(card?: number) {
    this.screens.openRoot('/app/tabs/commisioners/field/visit/state-wise', { card });
  }
}
