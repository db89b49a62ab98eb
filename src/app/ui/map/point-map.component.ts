import { Component, booleanAttribute, input } from '@angular/core';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent } from './area-map.component';
import { PinComponent } from './pin.component';

/** A map with a pin at a single location, zoomed in. */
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
  /** The pin's text. The user sees it after a tap on the pin, or at once if `opened` is true. */
  readonly text = input('Location');
  readonly opened = input(false, { transform: booleanAttribute });
  /** Height of the pin, in pixels. */
  readonly size = input(55);
  /** Width of the pin, in pixels. Default: as wide as high. */
  readonly width = input<number>();
  /** Whether the text is only for screen readers: a tap on the pin doesn't show it. */
  readonly silent = input(false, { transform: booleanAttribute });
}
