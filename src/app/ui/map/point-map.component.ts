import { Component, booleanAttribute, input } from '@angular/core';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent } from './area-map.component';
import { PinComponent } from './pin.component';

@Component({
  selector: 'app-point-map',
  imports: [AreaMapComponent, PinComponent],
  template: `
    <app-area-map [centre]="point()" [subject]="point()" [zoom]="zoom()">
      <app-pin
        [point]="point()"
        [opensPopupAtOnce]="opensPopupAtOnce()"
        [ignoresTaps]="ignoresTaps()"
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
  readonly point = input.required<Point>();
  readonly zoom = input(18);
  readonly text = input('Location');
  readonly opensPopupAtOnce = input(false, { transform: booleanAttribute });
  readonly size = input(55);
  readonly width = input<number>();
  /** Whether the pin's text is only for screen readers: a tap on the pin doesn't show it. */
  readonly ignoresTaps = input(false, { transform: booleanAttribute });
}
