import { Component, input } from '@angular/core';
import { Point } from '../../providers/point';
import { Leaflet } from './area-map.component';
import { MapLayer, plain } from './map-layer';

/** A small disc with its name beside it. */
@Component({ selector: 'app-dot', template: '' })
export class DotComponent extends MapLayer {
  readonly at = input.required<Point>();
  readonly text = input('Location');

  protected draw(leaflet: Leaflet) {
    const dot = leaflet.circleMarker(this.at(), {
      radius: 6,
      color: '#008000',
      weight: 1,
      fillOpacity: 1,
    });
    return dot.bindTooltip(plain(this.text()), { opacity: 0.7 }).on('add', () => dot.openTooltip());
  }
}
