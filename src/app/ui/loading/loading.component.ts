import { Component } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/** Covers the app while a request runs. Quick replies never let it show. */
@Component({
  selector: 'app-loading',
  imports: [IonSpinner],
  template: `<ion-spinner aria-hidden="true" /><span class="app-unseen" role="status">Loading</span>`,
  styles: `
    :host {
      position: fixed;
      inset: 0;
      z-index: 30000;
      display: grid;
      place-items: center;
      background: rgb(255 255 255 / 60%);
      animation: appear 0.15s 0.2s both;
    }
    ion-spinner {
      width: 48px;
      height: 48px;
      color: var(--ion-color-primary);
    }
    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
})
export class LoadingComponent {}
