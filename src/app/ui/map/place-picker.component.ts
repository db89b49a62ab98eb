import { Component, input, linkedSignal, output } from '@angular/core';
import { Point, distance } from '@app/providers/position/point';
import { AreaMapComponent } from './area-map.component';
import { PinComponent } from './pin.component';

@Component({
  selector: 'app-place-picker',
  imports: [AreaMapComponent, PinComponent],
  template: `
    <p>
      {{ point() ? 'Tap the map or hold the pin to move it.' : 'Tap the map to choose the place.' }}
    </p>
    <app-area-map
      label="Map. The arrow keys move it, Enter chooses its middle."
      [centre]="centre() ?? initialCentre()"
      [zoom]="zoom()"
      [subject]="centre()"
      (tapped)="selectPoint($event)"
    >
      @if (point(); as point) {
        <app-pin movable text="Chosen place" [point]="point" (moved)="selectPoint($event)" />
      }
    </app-area-map>
  `,
  styles: `
    p {
      margin: 0 0 8px;
    }
    app-area-map {
      height: min(280px, 38vh);
    }
  `,
})
export class PlacePickerComponent {
  readonly point = input<Point>();
  /** The map's centre until a location is selected. */
  readonly initialCentre = input<Point>();
  readonly zoom = input(18);
  readonly selected = output<Point>();

  private selectedPoint?: Point;
  /** The map's centre. It must not jump when the user picks a location. */
  protected readonly centre = linkedSignal<Point | undefined, Point | undefined>({
    source: this.point,
    computation: (point, before) =>
      point && this.selectedPoint && distance(point, this.selectedPoint) < 1 ? before?.value : point,
  });

  protected selectPoint(point: Point) {
    this.selectedPoint = point;
    this.selected.emit(point);
  }
}
