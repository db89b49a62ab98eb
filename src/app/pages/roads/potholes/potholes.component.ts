import { Component, inject } from '@angular/core';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** The first screen of the pothole survey. */
@Component({
  selector: 'app-potholes',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="Potholes Dashboard">
      <app-empty-state text="Choose a road and report its potholes." icon="trail-sign-outline">
        <ion-button (click)="create()">Create</ion-button>
      </app-empty-state>
    </app-page>
  `,
})
export default class PotholesComponent {
  private readonly screens = inject(Screens);

  protected create() {
    return this.screens.open('/potholes/PotholesDetails');
  }
}
