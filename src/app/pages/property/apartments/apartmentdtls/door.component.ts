import { Component, input } from '@angular/core';
import { GateItem } from '@app/town/doors/doors';

/** What tells a door from others. */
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
      grid-template-columns: max-content minmax(0, 1fr);
      gap: 4px 16px;
      overflow-wrap: anywhere;
    }
    span {
      color: var(--app-ink-soft);
    }
  `,
})
export class DoorComponent {
  readonly door = input.required<GateItem>();
}
