import { Component, input } from '@angular/core';
import { GateItem } from '@app/town/doors/doors';

@Component({
  selector: 'app-door',
  template: `
    <span>Door ID</span>
    <b>{{ door().gte_cd }}</b>
    <span>Door No.</span>
    <b>{{ door().gte_dr_nu }}</b>
    <span>Name</span>
    <b>{{ door().cntct_nm }}</b>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: fit-content(25%) minmax(0, 1fr);
      gap: 4px 16px;
      font-size: min(1rem, 1.6rem / var(--app-zoom));
      overflow-wrap: anywhere;
    }
    span {
      color: var(--app-ink-soft);
      overflow-wrap: normal;
    }
  `,
})
export class DoorComponent {
  readonly door = input.required<GateItem>();
}
