import { Component, input } from '@angular/core';
import type { Circle } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { Leaflet } from './area-map.component';
import { MapLayer } from './map-layer';

/** All that is within a distance: a fence around a place of work, the reach of a black spot. */
@Component({ selector: 'app-circle', template: '' })
export class CircleComponent extends MapLayer<Circle> {
  readonly at = input.required<Point>();
  /** in metres */
  readonly radius = input.required<number>();

  protected draw(leaflet: Leaflet) {
    const color = 'var(--ion-color-secondary)';
    return leaflet.circle([0, 0], { radius: 0, color, weight: 2, interactive: false });
  }

  protected update(circle: Circle) {
    circle.setLatLng(this.at()).setRadius(this.radius());
  }
}
