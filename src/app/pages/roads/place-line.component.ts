import { Component, input } from '@angular/core';
import { RoadsOf } from './roads.records';

@Component({
  selector: 'app-place-line',
  template: `
    @if (place()?.ulb?.ulb_nm; as name) {
      <div>
        ULB -<strong>{{ name }}</strong>
      </div>
    }
    @if (place()?.svm?.svm_nm; as name) {
      <div>
        Ward Secretariat -<strong>{{ name }}</strong>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 0 16px;
      margin: 12px 16px;
      color: var(--app-ink-soft);
    }
    :host-context(ion-toolbar) {
      margin: 0 16px 4px;
      font-size: 0.9375rem;
      color: inherit;
    }
  `,
})
export class PlaceLineComponent {
  readonly place = input.required<RoadsOf | undefined>();
}
