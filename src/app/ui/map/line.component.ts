import { Component, booleanAttribute, input } from '@angular/core';
import type { Polygon, Polyline } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { Leaflet } from './area-map.component';
import { MapLayer, createTextElement } from './map-layer';

/** A line through points on the map, or with `closed` the area between them. */
@Component({ selector: 'app-line', template: '' })
export class LineComponent extends MapLayer<Polyline | Polygon> {
  readonly points = input.required<Point[]>();
  readonly closed = input(false, { transform: booleanAttribute });
  readonly dashed = input(false, { transform: booleanAttribute });
  readonly colour = input<'secondary' | 'success' | 'warning' | 'danger'>('secondary');
  readonly text = input('');

  protected createLayer(leaflet: Leaflet) {
    const style = {
      color: `var(--ion-color-${this.colour()})`,
      dashArray: this.dashed() ? '8 8' : undefined,
      interactive: false,
    };
    return this.closed() ? leaflet.polygon([], style) : leaflet.polyline([], style);
  }

  protected update(line: Polyline | Polygon) {
    line.setLatLngs(this.points()).unbindTooltip();
    if (this.text())
      line.bindTooltip(createTextElement(this.text()), { permanent: true, direction: 'center' });
  }
}
