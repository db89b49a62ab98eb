import { Component, computed, input, model } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import { EscalationUsers } from '../tickets/tickets.records';
import { escalationLevels, escalationTo } from './escalation-levels';

/** Whom to escalate to: the user of each level, the lowest level first. */
@Component({
  selector: 'app-escalation-pick',
  imports: [IonItem, IonList, IonRadio, IonRadioGroup, TranslatePipe],
  template: `
    <fieldset>
      <legend class="app-label required">{{ heading() | translate }}</legend>
      <ion-radio-group [value]="to()?.level" (ionChange)="level.set($event.detail.value)">
        <ion-list>
          @for (level of levels(); track level.level) {
            <ion-item>
              <ion-radio [value]="level.level" justify="start" labelPlacement="end">{{
                level.name
              }}</ion-radio>
            </ion-item>
          } @empty {
            <ion-item>Nobody to escalate to</ion-item>
          }
        </ion-list>
      </ion-radio-group>
    </fieldset>
  `,
  styles: `
    fieldset {
      margin: 16px 0;
      padding: 0;
      border: 0;
    }
    legend {
      padding: 0 16px;
    }
  `,
})
export class EscalationPickComponent {
  readonly heading = input.required<string>();
  readonly users = input<EscalationUsers | null>();
  readonly level = model<number>();

  protected readonly levels = computed(() => escalationLevels(this.users()));
  protected readonly to = computed(() => escalationTo(this.users(), this.level()));
}
