import { Component, ElementRef, booleanAttribute, computed, inject, input, output } from '@angular/core';
import type { Marker } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent, Leaflet, pointAt } from './area-map.component';
import { MapLayer, plain } from './map-layer';

/** A finger's width. */
const TOUCH = 48;

/** An element for each line: the library measures what has none in a single one. */
function linesOf(text: string): HTMLElement {
  const element = document.createElement('div');
  element.append(...text.split('\n').map(plain));
  return element;
}

/** A picture with its tip on the place. A tap shows its text. */
@Component({
  selector: 'app-pin',
  template: `
    <img
      [alt]="named() ? '' : text()"
      [src]="picture()"
      [style.width.px]="width() ?? size()"
      [style.height.px]="size()"
      [style.object-fit]="width() ? 'fill' : null"
    />
    @if (named()) {
      <span [style.bottom.px]="size()">{{ text() }}</span>
    }
  `,
  host: { '[class.centred]': 'centred()' },
  styles: `
    :host {
      display: flex;
      align-items: flex-end;
      justify-content: center;
      height: 100%;
    }
    :host(.centred) {
      align-items: center;
    }
    img {
      object-fit: contain;
    }
    span {
      position: absolute;
      padding: 0 8px;
      border-radius: 8px;
      white-space: nowrap;
      color: var(--app-ink);
      background: var(--app-paper);
      box-shadow: 0 1px 3px rgb(0 0 0 / 40%);
    }
  `,
})
export class PinComponent extends MapLayer<Marker> {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly at = input.required<Point>();
  /** What stands there; lines are kept. */
  readonly text = input('Location');
  readonly picture = input('assets/img/maploc.png');
  readonly size = input(55);
  /** Where it isn't as wide as high. */
  readonly width = input<number>();
  /** For a picture without a tip: its middle is on the place. */
  readonly centred = input(false, { transform: booleanAttribute });
  /** Whether the text is open at first. The map keeps one open at a time. */
  readonly opened = input(false, { transform: booleanAttribute });
  /** Whether the text always stands above the pin, to tell a few apart: start and end. */
  readonly named = input(false, { transform: booleanAttribute });
  /** Whether it has nothing to say when it is tapped: where the map itself takes taps, they go through it. */
  readonly silent = input(false, { transform: booleanAttribute });
  readonly movable = input(false, { transform: booleanAttribute });
  /** Where it is while it is dragged. It goes where `at` then says, or on with the finger. */
  readonly moving = output<Point>();
  /** Where it was dropped. It stays there when `at` follows. */
  readonly moved = output<Point>();

  private readonly isMute = computed(() => this.named() || this.silent() || !this.text());

  protected override isWanted(area: AreaMapComponent) {
    return area.reaches(this.at());
  }

  protected draw(leaflet: Leaflet) {
    const size = this.size();
    const room = Math.max(size, TOUCH);
    const icon = leaflet.divIcon({
      html: this.element,
      className: '',
      iconSize: [room, room],
      iconAnchor: [room / 2, this.centred() ? room / 2 : room],
      popupAnchor: [0, this.centred() ? -size / 2 : -size],
    });
    const isMute = this.isMute();
    const marker = leaflet.marker([0, 0], {
      icon,
      draggable: this.movable(),
      interactive: this.movable() || !this.silent(),
      keyboard: !isMute,
      bubblingMouseEvents: this.silent(),
    });
    marker.on('drag', () => this.moving.emit(pointAt(marker.getLatLng())));
    marker.on('dragend', () => {
      this.moved.emit(pointAt(marker.getLatLng()));
      marker.setLatLng(this.at());
    });
    if (isMute) return marker;
    marker.bindPopup('', { closeButton: false, autoPan: false });
    if (this.opened()) marker.on('add', () => marker.openPopup());
    return marker;
  }

  protected update(marker: Marker) {
    marker.setLatLng(this.at()).setPopupContent(linesOf(this.text()));
  }
}
