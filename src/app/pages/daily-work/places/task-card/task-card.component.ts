import { Component, booleanAttribute, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';

addIcons({ chevronForward });

@Component({
  selector: 'app-task-card',
  imports: [UI_COMPONENTS],
  template: `
    <ion-card [button]="asButton()">
      <h2>
        <div>
          <span>{{ heading() }}</span>
          <ng-content />
        </div>
        @if (asButton()) {
          <ion-icon name="chevron-forward" aria-hidden="true" />
        }
      </h2>
      <app-label-rows [rows]="rows()" />
    </ion-card>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-card {
      font-size: 1rem;
    }
    h2,
    div {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    h2 {
      margin: 0;
      padding: 12px 16px;
      font-size: 1rem;
      font-weight: 700;
    }
    div {
      flex: 1;
      flex-wrap: wrap;
    }
    span {
      flex: 1;
      max-width: 100%;
      overflow-wrap: break-word;
    }
  `,
})
export class TaskCardComponent {
  readonly heading = input.required<string>();
  readonly rows = input.required<readonly LabelRow[]>();
  readonly asButton = input(false, { transform: booleanAttribute });
}
