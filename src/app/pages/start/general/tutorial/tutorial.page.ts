import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { PageComponent } from '@app/ui/page/page.component';
import { SEEN } from './check-tutorial';

/** A first page that is passed once. */
@Component({
  selector: 'page-tutorial',
  imports: [IonButton, PageComponent],
  template: `
    <app-page heading="Tutorial" menu>
      <ion-button end (click)="startApp()">Skip</ion-button>
    </app-page>
  `,
})
export class TutorialPage {
  private readonly router = inject(Router);
  private readonly store = inject(KeyValueStore);

  protected async startApp() {
    await this.router.navigateByUrl('/app/tabs/grievances', { replaceUrl: true });
    await this.store.set(SEEN, true);
  }
}
