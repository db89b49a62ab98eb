import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Screens } from '@app/providers/screens/screens';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { PageComponent } from '@app/ui/page/page.component';

/** Where the survey of a secretariat's roads begins. */
@Component({
  selector: 'app-potholes',
  imports: [EmptyStateComponent, IonButton, PageComponent],
  template: `
    <app-page menu heading="Potholes Dashboard">
      <app-empty-state text="Choose a road and report its potholes." icon="trail-sign-outline">
        <ion-button (click)="create()">Create</ion-button>
      </app-empty-state>
    </app-page>
  `,
})
export class PotholesComponent {
  private readonly screens = inject(Screens);

  protected create() {
    return this.screens.open('/potholes/PotholesDetails');
  }
}
