import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { writtenDay } from '@app/providers/days';
import { TimerService } from '@app/providers/timer.service';

/** The time, in its own component so that nothing around it is checked every second. */
@Component({
  selector: 'app-clock',
  template: `{{ time() }}`,
  styles: `
    :host {
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class ClockComponent {
  /** "05/01/2025 14:03:09" */
  readonly inFigures = input(false, { transform: booleanAttribute });

  private readonly text = toSignal(inject(TimerService).currentTime$);
  protected readonly time = computed(() => {
    const text = this.text();
    return text && this.inFigures() ? writtenDay(new Date(), 'clockInFigures') : text;
  });
}
