import { Component, booleanAttribute, input } from '@angular/core';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent } from './area-map.component';
import { PinComponent } from './pin.component';

/** One place, seen from near. */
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
  /** What the place is; shown when the pin is tapped, or at once. */
  readonly text = input('Location');
  readonly opened = input(false, { transform: booleanAttribute });
  /** How high the pin is, in pixels, and how wide, if not as much. */
  readonly size = input(55);
  readonly width = input<number>();
  /** Whether only a screen reader says it. */
  readonly silent = input(false, { transform: booleanAttribute });
}
