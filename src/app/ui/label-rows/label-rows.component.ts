import { Component, input } from '@angular/core';

export type LabelRow = readonly [label: string, value: string | number | null | undefined];

/** What is known of a thing, a row each: a label and its value. */
@Component({
  selector: 'app-label-rows',
  template: `
    <dl>
      @for (row of rows(); track $index) {
        <div>
          <dt>{{ row[0] }} <span aria-hidden="true">-</span></dt>
          <dd>{{ row[1] }}</dd>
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
      display: flex;
      flex: 0 0 42%;
      min-width: min-content;
      justify-content: space-between;
      gap: 8px;
      color: var(--app-ink-soft);
      overflow-wrap: normal;
    }
    dd {
      flex: 1 1 min-content;
      min-width: 0;
      margin: 0;
      font-weight: 600;
      overflow-wrap: break-word;
    }
  `,
})
export class LabelRowsComponent {
  readonly rows = input.required<readonly LabelRow[]>();
}
