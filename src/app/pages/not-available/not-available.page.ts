import { Component } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { EmptyStateComponent } from '../../ui/empty-state/empty-state.component';

/** What an app shows that was opened at an address without a screen. */
@Component({
  selector: 'app-not-available',
  imports: [EmptyStateComponent, IonButtons, IonContent, IonHeader, IonMenuButton, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-menu-button /></ion-buttons>
        <ion-title>Not Available</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <app-empty-state text="This screen is not available yet." />
    </ion-content>
  `,
})
export class NotAvailablePage {}
