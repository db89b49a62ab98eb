import { Component, booleanAttribute, input, output } from '@angular/core';
import { Point } from '../../providers/point';
import { Leaflet } from './area-map.component';
import { MapLayer, plain } from './map-layer';

/** The app's pin, its tip on the place. */
@Component({ selector: 'app-pin', template: '' })
export class PinComponent extends MapLayer {
  readonly at = input.required<Point>();
  /** Shown when the pin is tapped; lines are kept. */
  readonly text = input('Location');
  readonly size = input(55);
  readonly opened = input(false, { transform: booleanAttribute });
  readonly movable = input(false, { transform: booleanAttribute });
  /** Where it was dropped. */
  readonly moved = output<Point>();

  protected draw(leaflet: Leaflet) {
    const size = this.size();
    const icon = leaflet.icon({
      iconUrl: 'assets/img/maploc.png',
      iconSize: [size, size],
      iconAnchor: [size / 2, size],
      popupAnchor: [0, -size],
    });
    const marker = leaflet
      .marker(this.at(), { icon, alt: this.text(), draggable: this.movable() })
      .bindPopup(plain(this.text()), { closeButton: false });
    marker.on('dragend', () => {
      const { lat, lng } = marker.getLatLng();
      this.moved.emit({ lat, lng });
    });
    if (this.opened()) marker.on('add', () => marker.openPopup());
    return marker;
  }
}
