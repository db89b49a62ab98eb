import { Component, input } from '@angular/core';
import { RoadArea } from './roads.records';

@Component({
  selector: 'app-area-names',
  template: `
    @if (area()?.ulb?.ulb_nm; as name) {
      <div>
        ULB -<strong>{{ name }}</strong>
      </div>
    }
    @if (area()?.svm?.svm_nm; as name) {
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
export class AreaNamesComponent {
  readonly area = input.required<RoadArea | undefined>();
}
