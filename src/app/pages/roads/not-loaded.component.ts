import { Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Loaded, tells } from '@app/providers/loaded';

/** Says that a part of the screen is missing, beside what stands without it. */
@Component({
  selector: 'app-not-loaded',
  imports: [IonButton],
  template: `
    @if (hasFailed()) {
      <p role="alert">
        {{ loaded().why() || text() }}
        <ion-button fill="outline" (click)="loaded().again?.()">Try Again</ion-button>
      </p>
    }
  `,
  styles: `
    p {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      margin: 12px 16px;
    }
    ion-button {
      flex: none;
    }
  `,
})
export class NotLoadedComponent {
  readonly loaded = input.required<Loaded<unknown>>();
  readonly text = input.required<string>();

  protected readonly hasFailed = computed(
    () => this.loaded().isEmpty() && this.loaded().state() === 'failed',
  );

  constructor() {
    tells(this.loaded);
  }
}
