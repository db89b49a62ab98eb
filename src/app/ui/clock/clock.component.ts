import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DateFormat, formatDate } from '@app/providers/days';
import { TimerService } from '@app/providers/timer.service';

/** Shows the current time. Only this component updates every second, not the screen around it. */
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
  readonly format = input<DateFormat>('clock');

  private readonly tick = toSignal(inject(TimerService).currentTime$);
  protected readonly time = computed(() => this.tick() && formatDate(new Date(), this.format()));
}
