import { Component, ElementRef, booleanAttribute, computed, inject, input } from '@angular/core';
import type { Marker } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent, Leaflet } from './area-map.component';
import { MapLayer } from './map-layer';

const LABEL_WIDTH = 60;
const TEXT_WIDTH = 50;
const LABEL_HEIGHT = 22;
const HALF_PIN_WIDTH = 16;

/** Returns the direction from `a` to `b` on the screen: `{ right: 1, down: 0 }` is east. */
function directionOf([a, b]: readonly [Point, Point]) {
  const right = (b.lng - a.lng) * Math.cos((a.lat * Math.PI) / 180);
  const down = a.lat - b.lat;
  const length = Math.hypot(right, down);
  return length ? { right: right / length, down: down / length } : { right: 1, down: 0 };
}

/** Labels a wall or a road on the map, for example with its length. Hidden if the map is zoomed out too far. */
@Component({
  selector: 'app-label',
  template: `<span [style.translate]="offsetFromLine()">{{ text() }}</span>`,
  styles: `
    :host {
      display: grid;
      place-items: center;
      height: 100%;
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
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The two ends of the wall or road. */
  readonly ends = input.required<readonly [Point, Point]>();
  readonly text = input.required<string>();
  /** Whether the label is beside the wall or road, where pins don't cover it. */
  readonly besideLine = input(false, { transform: booleanAttribute });

  protected readonly offsetFromLine = computed(() => {
    if (!this.besideLine()) return '';
    const { right, down } = directionOf(this.ends());
    const side = Math.sign(Math.abs(down) > 0.9 ? -down : right) || 1;
    const [x, y] = [-down * side, right * side];
    const distance =
      (Math.abs(x) * LABEL_WIDTH + Math.abs(y) * LABEL_HEIGHT) / 2 + Math.abs(x) * HALF_PIN_WIDTH + 4;
    return `${x * distance}px ${y * distance}px`;
  });

  protected override needsDrawing(area: AreaMapComponent) {
    const [a, b] = this.ends();
    const { right, down } = directionOf(this.ends());
    const needed = Math.abs(right) * TEXT_WIDTH + Math.abs(down) * LABEL_HEIGHT;
    return area.isInDrawnArea(a) && area.pixelsBetween(a, b) >= needed;
  }

  protected createLayer(leaflet: Leaflet) {
    const icon = leaflet.divIcon({
      html: this.hostElement,
      className: '',
      iconSize: [LABEL_WIDTH, LABEL_HEIGHT],
    });
    return leaflet.marker([0, 0], { icon, interactive: false, keyboard: false });
  }

  protected update(label: Marker) {
    const [a, b] = this.ends();
    label.setLatLng({ lat: (a.lat + b.lat) / 2, lng: (a.lng + b.lng) / 2 });
  }
}
