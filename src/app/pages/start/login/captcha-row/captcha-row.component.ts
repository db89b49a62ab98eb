import { Component, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refreshOutline from '@icons/refresh-outline.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Captcha } from './captcha';

addIcons({ refreshOutline });

/** Shows a captcha, with a button for a new one. The parent projects the field for the answer. */
@Component({
  selector: 'app-captcha-row',
  imports: [UI_COMPONENTS],
  template: `
    <div class="picture">
      @if (captcha().pictureUrl(); as picture) {
        <img [src]="picture" alt="Captcha" />
      }
    </div>
    <span aria-hidden="true">=</span>
    <ng-content />
    <ion-button fill="clear" aria-label="New captcha" (click)="captcha().reload()">
      <ion-icon slot="icon-only" name="refresh-outline" aria-hidden="true" />
    </ion-button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 6px;
    }
    .picture {
      display: grid;
      place-items: center;
      flex: 0 0 96px;
      height: 52px;
      border-radius: var(--app-radius);
      background: var(--app-ground);
      /* A black background in high contrast mode would hide the digits. */
      forced-color-adjust: none;
    }
    img {
      max-width: 100%;
      max-height: 100%;
    }
    ion-button {
      flex: none;
      width: 48px;
      margin: 0;
      --padding-start: 0;
      --padding-end: 0;
    }
  `,
})
export class CaptchaRowComponent {
  readonly captcha = input.required<Captcha>();
}
