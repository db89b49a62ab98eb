import { Component } from '@angular/core';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { AreaMapComponent } from '../area-map.component';
import { PinComponent } from '../pin.component';

/** A map of four sample places. */
@Component({
  selector: 'app-demo-map',
  imports: [
    AreaMapComponent,
    IonBackButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    PinComponent,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-back-button /></ion-buttons>
        <ion-title>Map</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <app-area-map [centre]="{ lat: 16.506, lng: 80.628 }" [zoom]="16">
        @for (place of propertyList; track place.city) {
          <app-pin opened [at]="place" [text]="place.city" />
        }
      </app-area-map>
    </ion-content>
  `,
  styles: `
    app-area-map {
      height: 50%;
    }
  `,
})
export class DemoMapComponent {
  protected readonly propertyList = [
    { city: 'Nandipura', lat: 16.5068, lng: 80.6283 },
    { city: 'Lakshmipet', lat: 16.5074, lng: 80.6297 },
    { city: 'Konavaram', lat: 16.5085, lng: 80.6284 },
    { city: 'Old Market', lat: 16.5081, lng: 80.6301 },
  ];
}
