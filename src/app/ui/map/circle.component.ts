import { Component, input } from '@angular/core';
import type { Circle } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { Leaflet } from './area-map.component';
import { MapLayer } from './map-layer';

/** A circle on the map, such as the fence around a place of work. */
@Component({ selector: 'app-circle', template: '' })
export class CircleComponent extends MapLayer<Circle> {
  readonly point = input.required<Point>();
  /** Radius in metres. */
  readonly radius = input.required<number>();

  protected createLayer(leaflet: Leaflet) {
    const color = 'var(--ion-color-secondary)';
    return leaflet.circle([0, 0], { radius: 0, color, weight: 2, interactive: false });
  }

  protected update(circle: Circle) {
    circle.setLatLng(this.point()).setRadius(this.radius());
  }
}
