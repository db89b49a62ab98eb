import { Component } from '@angular/core';
import { popoverController } from '@ionic/core/components';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** A menu with links to the documentation of the UI kit. */
@Component({
  selector: 'app-popover',
  imports: [UI_COMPONENTS],
  template: `
    <ion-list>
      @for (link of links; track link.text) {
        <ion-item button (click)="close(link.url)">
          <ion-label>{{ link.text }}</ion-label>
        </ion-item>
      }
      <ion-item button lines="none" (click)="popovers.dismiss()"><ion-label>Support</ion-label></ion-item>
    </ion-list>
  `,
})
export class PopoverPage {
  protected readonly popovers = popoverController;

  protected readonly links = [
    { text: 'Learn Ionic', url: 'https://ionicframework.com/getting-started' },
    { text: 'Documentation', url: 'https://ionicframework.com/docs' },
    { text: 'Showcase', url: 'https://ionicframework.com/customers' },
    { text: 'GitHub Repo', url: 'https://github.com/ionic-team/ionic-framework' },
  ];

  protected close(url: string) {
    open(url, '_blank', 'noopener');
    return this.popovers.dismiss();
  }
}
