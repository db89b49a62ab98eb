import { Component, inject } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { Messages } from '../../../providers/api-service/messages';
import { LocalFormComponent } from '../local-form/local-form.component';
import { SmallPageComponent } from '../small-page/small-page.component';

/** A place to try out a message to the support. Nothing is sent, and the page says so. */
@Component({
  selector: 'app-support-page',
  imports: [LocalFormComponent, SmallPageComponent],
  template: `
    <app-small-page>
      <app-local-form button="Submit" [fields]="fields" (filled)="tell()" />
    </app-small-page>
  `,
})
export class SupportPage implements ViewDidEnter {
  private readonly messages = inject(Messages);

  protected readonly fields = [
    { name: 'Support message', label: 'Enter your support message below', isLong: true },
  ];

  ionViewDidEnter() {
    this.tell();
  }

  protected tell() {
    this.messages.toast('This does not actually send a support request.', 3000);
  }
}
