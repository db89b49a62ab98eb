import { Component, input } from '@angular/core';
import { RoadsOf } from './roads.records';

/** Whose roads are shown. */
@Component({
  selector: 'app-place-line',
  template: `
    @if (place()?.ulb?.ulb_nm; as name) {
      <span>ULB -{{ name }}</span>
    }
    @if (place()?.svm?.svm_nm; as name) {
      <span>Ward Secretariat -{{ name }}</span>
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
