import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline } from 'ionicons/icons';

addIcons({ cloudOfflineOutline });

/** Says on a card that its latest figures didn't come, without holding up the rest. */
@Component({
  selector: 'app-not-loaded',
  imports: [IonButton, IonIcon],
  template: `
    <ion-icon name="cloud-offline-outline" aria-hidden="true" />
    Could not be loaded
    <ion-button fill="clear" (click)="again.emit()">Try Again</ion-button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
      padding-left: 16px;
      color: var(--ion-color-danger);
    }
    ion-icon {
      flex: none;
      font-size: 1.25rem;
    }
    ion-button {
      flex: none;
      margin-left: auto;
    }
  `,
})
export class NotLoadedComponent {
  readonly again = output();
}
