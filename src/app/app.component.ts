import { Component, inject } from '@angular/core';
import {
  IonApp,
  IonContent,
  IonIcon,
  IonItem,
  IonLabel,
  IonList,
  IonMenu,
  IonRouterOutlet,
  IonSplitPane,
  NavController,
} from '@ionic/angular';
import { ApiService } from './providers/api-service/api.service';
import { TranslateConfigService } from './providers/translate-config.service';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonContent, IonIcon, IonItem, IonLabel, IonList, IonMenu, IonRouterOutlet, IonSplitPane],
  template: `<ion-app
    ><ion-split-pane contentId="main"
      ><ion-menu contentId="main"
        ><ion-content
          ><ion-list
            ><ion-item button><ion-icon name="x" /><ion-label>Menu</ion-label></ion-item></ion-list
          ></ion-content
        ></ion-menu
      ><ion-router-outlet id="main" /></ion-split-pane
  ></ion-app>`,
})
export class AppComponent {
  protected readonly api = inject(ApiService);
  protected readonly lang = inject(TranslateConfigService);
  constructor() {
    inject(NavController).navigateRoot('blank');
  }
}
