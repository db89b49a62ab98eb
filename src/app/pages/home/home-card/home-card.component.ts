import { Component, input, output } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward } from 'ionicons/icons';

addIcons({ chevronForward });

/** A card of the counts home. Its heading leads to the work behind the figures. */
@Component({
  selector: 'app-home-card',
  imports: [IonCard, IonIcon],
  template: `
    <ion-card>
      <header>
        <button type="button" (click)="opened.emit()">
          <ng-content select="[slot=picture]" />
          {{ heading() }}
          <ion-icon name="chevron-forward" aria-hidden="true" />
        </button>
        <ng-content select="ion-button" />
      </header>
      <ng-content />
    </ion-card>
  `,
  styleUrl: './home-card.component.css',
})
export class HomeCardComponent {
  readonly heading = input.required<string>();
  readonly opened = output();
}
