import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { TUTORIAL_SEEN_KEY } from './check-tutorial';

/** An empty tutorial, with a button that skips it for good. */
@Component({
  selector: 'page-tutorial',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Tutorial" menu>
      <ion-button end (click)="startApp()">Skip</ion-button>
    </app-page>
  `,
})
export default class TutorialPage {
  private readonly router = inject(Router);
  private readonly keyValueStore = inject(KeyValueStore);

  protected async startApp() {
    await this.router.navigateByUrl('/app/tabs/grievances', { replaceUrl: true });
    await this.keyValueStore.set(TUTORIAL_SEEN_KEY, true);
  }
}
