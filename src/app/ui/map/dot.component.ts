import { Component, input } from '@angular/core';
import type { CircleMarker } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { Leaflet } from './area-map.component';
import { MapLayer, createTextElement } from './map-layer';

/** A small dot on the map with its name below it. */
@Component({ selector: 'app-dot', template: '' })
export class DotComponent extends MapLayer<CircleMarker> {
  readonly point = input.required<Point>();
  readonly text = input('Location');

  protected createLayer(leaflet: Leaflet) {
    return leaflet
      .circleMarker([0, 0], { radius: 6, color: 'var(--ion-color-success)', weight: 1, fillOpacity: 1 })
      .bindTooltip('', { permanent: true, direction: 'bottom', offset: [0, 6] });
  }

  protected update(dot: CircleMarker) {
    dot.setLatLng(this.point()).setTooltipContent(createTextElement(this.text()));
  }
}
