import { Component, booleanAttribute, input } from '@angular/core';
import { Point } from '../../providers/point';
import { Leaflet } from './area-map.component';
import { MapLayer } from './map-layer';

/** A way along some places; closed, the area within them. */
@Component({ selector: 'app-line', template: '' })
export class LineComponent extends MapLayer {
  readonly through = input.required<Point[]>();
  readonly closed = input(false, { transform: booleanAttribute });

  protected draw(leaflet: Leaflet) {
    return this.closed() ? leaflet.polygon(this.through()) : leaflet.polyline(this.through());
  }
}
