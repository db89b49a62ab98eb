import { Component, input, linkedSignal, output } from '@angular/core';
import { Point, distance } from '@app/providers/position/point';
import { AreaMapComponent } from './area-map.component';
import { PinComponent } from './pin.component';

@Component({
  selector: 'app-place-picker',
  imports: [AreaMapComponent, PinComponent],
  template: `
    <p>
      {{ at() ? 'Tap the map or hold the pin to move it.' : 'Tap the map to choose the place.' }}
    </p>
    <app-area-map
      label="Map. The arrow keys move it, Enter chooses its middle."
      [centre]="given() ?? near()"
      [zoom]="zoom()"
      [subject]="given()"
      (tapped)="pick($event)"
    >
      @if (at(); as place) {
        <app-pin movable text="Chosen place" [at]="place" (moved)="pick($event)" />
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
  readonly at = input<Point>();
  /** The map's centre until a location is chosen. */
  readonly near = input<Point>();
  readonly zoom = input(18);
  readonly picked = output<Point>();

  private choice?: Point;
  /** The map's centre. It must not jump when the user picks a location. */
  protected readonly given = linkedSignal<Point | undefined, Point | undefined>({
    source: this.at,
    computation: (at, before) => (at && this.choice && distance(at, this.choice) < 1 ? before?.value : at),
  });

  protected pick(place: Point) {
    this.choice = place;
    this.picked.emit(place);
  }
}
