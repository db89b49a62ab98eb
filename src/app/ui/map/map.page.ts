import { Component, computed, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import locationOutline from '@icons/location-outline.svg';
import { pointOf } from '@app/providers/position/point';
import { EmptyStateComponent } from '../empty-state/empty-state.component';
import { PointMapComponent } from './point-map.component';
import { PageComponent } from '../page/page.component';

addIcons({ locationOutline });

/** Shows the location of a record on a map, such as a ticket or a vehicle. */
@Component({
  selector: 'app-map-page',
  imports: [EmptyStateComponent, PageComponent, PointMapComponent],
  template: `
    <app-page [heading]="heading() || 'Map'">
      @if (point(); as point) {
        <app-point-map
          [point]="point"
          [opensPopupAtOnce]="opensPopupAtOnce()"
          [text]="text() || 'Location'"
          [zoom]="zoom()"
        />
      } @else {
        <app-empty-state icon="location-outline" text="The location is not known" />
      }
    </app-page>
  `,
})
export class MapPage {
  readonly heading = input<string>();
  /** Any record with `lat` and `lng`. */
  readonly details = input<object>();
  /** The pin's text, which opens after a tap, or at once if `opensPopupAtOnce` is set. */
  readonly text = input<string>();
  readonly opensPopupAtOnce = input(false);
  readonly zoom = input(18);

  protected readonly point = computed(() => pointOf(this.details()));
}
