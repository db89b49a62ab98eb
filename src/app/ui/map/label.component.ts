import { Component, ElementRef, booleanAttribute, computed, inject, input } from '@angular/core';
import type { Marker } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent, Leaflet } from './area-map.component';
import { MapLayer } from './map-layer';

/** How large one is, in pixels, and how much of its width its letters take. */
const WIDTH = 60;
const LETTERS = 50;
const HEIGHT = 22;
/** Half the width of a pin. */
const PIN = 16;

/** The direction of a stretch on the screen: to the right and down, together of the length 1. */
function directionOf([a, b]: readonly [Point, Point]) {
  const right = (b.lng - a.lng) * Math.cos((a.lat * Math.PI) / 180);
  const down = a.lat - b.lat;
  const length = Math.hypot(right, down);
  return length ? { right: right / length, down: down / length } : { right: 1, down: 0 };
}

/**
 * A few words on a stretch of a wall or a road, such as its length. Taps go through them. From afar, where they
 * would cover each other, there are none.
 */
@Component({
  selector: 'app-label',
  template: `<span [style.translate]="aside()">{{ text() }}</span>`,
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
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** From where to where. */
  readonly on = input.required<readonly [Point, Point]>();
  readonly text = input.required<string>();
  /** To its side, where the pins at both ends leave it free: they reach up. */
  readonly beside = input(false, { transform: booleanAttribute });

  protected readonly aside = computed(() => {
    if (!this.beside()) return '';
    const { right, down } = directionOf(this.on());
    // Down from the stretch, or to the right of one that goes up or down.
    const turn = Math.sign(Math.abs(down) > 0.9 ? -down : right) || 1;
    const [x, y] = [-down * turn, right * turn];
    const way = (Math.abs(x) * WIDTH + Math.abs(y) * HEIGHT) / 2 + Math.abs(x) * PIN + 4;
    return `${x * way}px ${y * way}px`;
  });

  protected override isWanted(area: AreaMapComponent) {
    const [a, b] = this.on();
    const { right, down } = directionOf(this.on());
    const room = Math.abs(right) * LETTERS + Math.abs(down) * HEIGHT;
    return area.reaches(a) && area.apart(a, b) >= room;
  }

  protected draw(leaflet: Leaflet) {
    const icon = leaflet.divIcon({ html: this.element, className: '', iconSize: [WIDTH, HEIGHT] });
    return leaflet.marker([0, 0], { icon, interactive: false, keyboard: false });
  }

  protected update(label: Marker) {
    const [a, b] = this.on();
    label.setLatLng({ lat: (a.lat + b.lat) / 2, lng: (a.lng + b.lng) / 2 });
  }
}
