import { Component, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import statsChart from '@icons/stats-chart.svg';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';

addIcons({ statsChart });

@Component({
  selector: 'app-home-button',
  imports: [UI_COMPONENTS],
  template: `
    <ion-button aria-label="Counts" (click)="screens.navigateRoot('/app/tabs/home')">
      <ion-icon slot="icon-only" name="stats-chart" aria-hidden="true" />
    </ion-button>
  `,
})
export class HomeButtonComponent {
  protected readonly screens = inject(Screens);
}
