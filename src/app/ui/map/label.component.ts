import { Component, ElementRef, booleanAttribute, inject, input } from '@angular/core';
import type { Marker } from 'leaflet';
import { Point } from '@app/providers/point';
import { Leaflet } from './area-map.component';
import { MapLayer } from './map-layer';

/** A few words on the map, such as the length of a wall. Taps go through them. */
@Component({
  selector: 'app-label',
  template: `<span>{{ text() }}</span>`,
  host: { '[class.beside]': 'beside()' },
  styles: `
    :host {
      display: flex;
      justify-content: center;
    }
    :host(.beside) {
      justify-content: flex-start;
    }
    span {
      padding: 0 6px;
      border-radius: 6px;
      font-size: 0.9375rem;
      line-height: 22px;
      white-space: nowrap;
      color: var(--app-ink);
      background: var(--app-paper);
    }
  `,
})
export class LabelComponent extends MapLayer<Marker> {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly at = input.required<Point>();
  readonly text = input.required<string>();
  /** To the right of its place, where pins stand close together. */
  readonly beside = input(false, { transform: booleanAttribute });

  protected draw(leaflet: Leaflet) {
    const icon = leaflet.divIcon({
      html: this.element,
      className: '',
      iconSize: [80, 22],
      iconAnchor: [this.beside() ? -16 : 40, 11],
    });
    return leaflet.marker([0, 0], { icon, interactive: false, keyboard: false });
  }

  protected update(label: Marker) {
    label.setLatLng(this.at());
  }
}
