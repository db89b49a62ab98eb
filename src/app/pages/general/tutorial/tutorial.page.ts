import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { MenuController } from '@ionic/angular/menu-controller';
import { KeyValueStore } from '../../../providers/device/key-value-store';
import { SEEN } from './check-tutorial';

/** A first page that is passed once. */
@Component({
  selector: 'page-tutorial',
  imports: [IonButton, IonButtons, IonContent, IonHeader, IonToolbar],
  template: `
    <ion-header class="ion-no-border">
      <ion-toolbar>
        <ion-buttons slot="end"><ion-button (click)="startApp()">Skip</ion-button></ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content />
  `,
  styles: `
    ion-toolbar {
      --ion-toolbar-background: transparent;
      --ion-toolbar-color: var(--ion-color-primary);
    }
  `,
})
export class TutorialPage {
  private readonly router = inject(Router);
  private readonly store = inject(KeyValueStore);
  private readonly menu = inject(MenuController);

  ionViewWillEnter() {
    this.menu.enable(false);
  }

  ionViewDidLeave() {
    this.menu.enable(true);
  }

  protected async startApp() {
    await this.router.navigateByUrl('/app/tabs/grievances', { replaceUrl: true });
    await this.store.set(SEEN, true);
  }
}
