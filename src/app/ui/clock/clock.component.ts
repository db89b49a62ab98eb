import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TimerService } from '@app/providers/timer.service';

/** The time, in its own component so that nothing around it is checked every second. */
@Component({
  selector: 'app-clock',
  template: `{{ time() }}`,
  styles: `
    :host {
      white-space: nowrap;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class ClockComponent {
  protected readonly time = toSignal(inject(TimerService).currentTime$);
}
