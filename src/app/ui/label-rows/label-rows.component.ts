import { Component, booleanAttribute, input } from '@angular/core';
import { StatusBadgeComponent, Tone } from '@app/ui/status-badge/status-badge.component';
import { IonIcon } from '../icon';

export type LabelRow = readonly [
  label: string,
  value: string | number | null | undefined,
  /** an icon before the value, or the tone of a status badge */
  sign?: { name: string; color: string } | Tone,
];

@Component({
  selector: 'app-label-rows',
  imports: [IonIcon, StatusBadgeComponent],
  template: `
    <dl>
      @for (row of rows(); track $index) {
        <div>
          <dt>{{ row[0] }}</dt>
          <dd>
            @let sign = row[2];
            @if (typeof sign === 'string') {
              <app-status-badge [name]="'' + (row[1] ?? '–')" [tone]="sign" />
            } @else {
              @if (sign) {
                <ion-icon aria-hidden="true" [name]="sign.name" [color]="sign.color" />
              }
              <span>{{ row[1] }}</span>
            }
          </dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      margin: 0;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      gap: 0 8px;
      padding: 10px 16px;
    }
    div:nth-child(odd) {
      background: var(--ion-color-light);
    }
    dt {
      flex: 0 0 38%;
      min-width: min-content;
      color: var(--app-ink-soft);
      overflow-wrap: normal;
    }
    dd {
      flex: 1 1 min-content;
      min-width: 0;
      margin: 0;
      font-weight: 600;
      overflow-wrap: break-word;
      /* Avoids a last line with only the "1" of "Gandhi Nagar-1". */
      text-wrap: pretty;
    }
    app-status-badge {
      text-indent: 0;
    }
    ion-icon {
      margin-right: 4px;
      font-size: 1.25em;
      vertical-align: -0.25em;
    }
    :host(.colon) dt::after {
      content: ':';
    }
    /* A dash before the value, with further lines indented. */
    :host:not(.colon) dd {
      padding-left: 16px;
      text-indent: -16px;
    }
    :host:not(.colon) dd::before {
      content: '-';
      content: '-' / '';
      display: inline-block;
      width: 16px;
      text-indent: 0;
      font-weight: 400;
      color: var(--app-ink-soft);
    }
  `,
  host: { '[class.colon]': 'hasColons()' },
})
export class LabelRowsComponent {
  readonly rows = input.required<readonly LabelRow[]>();
  /** Whether label and value are separated by a colon. Default: a dash. */
  readonly hasColons = input(false, { transform: booleanAttribute });
}
