import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/** Covers the app while a request runs. Quick replies never let it show. */
@Component({
  selector: 'app-loading',
  imports: [IonButton, IonSpinner],
  template: `
    <ion-spinner aria-hidden="true" /><span class="app-unseen" role="status">Loading</span>
    @defer (on timer(10s)) {
      <p>This takes long. What you entered stays.</p>
      <ion-button (click)="left.emit()">Stop waiting</ion-button>
    }
  `,
  styles: `
    :host {
      position: fixed;
      inset: 0;
      z-index: 30000;
      display: grid;
      place-content: center;
      justify-items: center;
      gap: 12px;
      background: rgb(255 255 255 / 60%);
      animation: appear 0.15s 0.2s both;
    }
    ion-spinner {
      width: 48px;
      height: 48px;
      color: var(--ion-color-primary);
    }
    p {
      margin: 0;
      padding: 8px 12px;
      border-radius: var(--app-radius);
      background: var(--app-paper);
    }
    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
})
export class LoadingComponent {
  /** The user waits no longer. */
  readonly left = output();
}
