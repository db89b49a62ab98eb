import { Component, input } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { businessOutline } from 'ionicons/icons';
import { EmptyStateComponent } from '../../ui/empty-state/empty-state.component';

addIcons({ businessOutline });

/** The first screen of a role whose own home isn't there yet. The menu leads on. */
@Component({
  selector: 'app-coming-home',
  imports: [EmptyStateComponent, IonButtons, IonContent, IonHeader, IonMenuButton, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-menu-button /></ion-buttons>
        <ion-title>{{ title() }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <app-empty-state icon="business-outline" [text]="text()">Open the menu to go on.</app-empty-state>
    </ion-content>
  `,
})
export class ComingHomeComponent {
  readonly title = input.required<string>();
  readonly text = input.required<string>();
}
