import { Component, booleanAttribute, input } from '@angular/core';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent } from './area-map.component';
import { PinComponent } from './pin.component';

/** A map with a single pin. */
@Component({
  selector: 'app-point-map',
  imports: [AreaMapComponent, PinComponent],
  template: `
    <app-area-map [centre]="at()" [subject]="at()" [zoom]="zoom()">
      <app-pin
        [at]="at()"
        [opened]="opened()"
        [silent]="silent()"
        [size]="size()"
        [text]="text()"
        [width]="width()"
      />
    </app-area-map>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
    }
  `,
})
export class PointMapComponent {
  readonly at = input.required<Point>();
  readonly zoom = input(18);
  /** The pin's text, which opens after a tap, or at once if `opened`. */
  readonly text = input('Location');
  readonly opened = input(false, { transform: booleanAttribute });
  /** Height of the pin, in pixels. */
  readonly size = input(55);
  /** Width of the pin, in pixels. Default: its height. */
  readonly width = input<number>();
  /** Whether the text is only for screen readers. */
  readonly silent = input(false, { transform: booleanAttribute });
}
