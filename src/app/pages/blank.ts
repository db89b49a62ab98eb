import { Component } from '@angular/core';
import { IonContent, IonHeader, IonTitle, IonToolbar } from '@ionic/angular';
@Component({
  selector: 'app-blank',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar],
  template: `<ion-header
      ><ion-toolbar><ion-title>Hi</ion-title></ion-toolbar></ion-header
    ><ion-content>Yo</ion-content>`,
})
export class BlankComponent {}
