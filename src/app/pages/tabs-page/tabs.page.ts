import { Component } from '@angular/core';
import { IonTabs } from '@ionic/angular';

/** The frame of a signed-in user: the screen, and the tabs below it. */
@Component({
  selector: 'app-tabs',
  imports: [IonTabs],
  template: `<ion-tabs />`,
})
export class TabsPage {}
