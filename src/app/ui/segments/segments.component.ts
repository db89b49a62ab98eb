import { Component, computed, input, model } from '@angular/core';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';

/** Buttons that switch between the views of a screen: `[labels]="{ open: 'Open(3)', closed: 'Closed(8)' }"`. */
@Component({
  selector: 'app-segments',
  imports: [IonSegment, IonSegmentButton, TranslatePipe],
  template: `
    <ion-segment [value]="value()" (ionChange)="value.set($any($event.detail.value))">
      @for (view of views(); track view[0]) {
        <ion-segment-button [value]="view[0]">{{ view[1] | translate }}</ion-segment-button>
      }
    </ion-segment>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-segment-button {
      --padding-start: 4px;
      --padding-end: 4px;
      min-width: 0;
      font-size: min(1rem, 4.5vw / var(--app-zoom));
    }
  `,
})
export class SegmentsComponent<View extends string> {
  readonly value = model.required<View>();
  readonly labels = input.required<Readonly<Record<View, string>>>();

  protected readonly views = computed(() => Object.entries<string>(this.labels()));
}
