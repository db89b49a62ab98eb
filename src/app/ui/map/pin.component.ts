import { Component, ElementRef, booleanAttribute, computed, inject, input, output } from '@angular/core';
import type { Marker } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent, Leaflet, pointAt } from './area-map.component';
import { MapLayer, plain } from './map-layer';

const MIN_TOUCH_SIZE = 48;

/** Wraps each line in an element. Otherwise the map library measures one long line. */
function linesOf(text: string): HTMLElement {
  const element = document.createElement('div');
  element.append(...text.split('\n').map(plain));
  return element;
}

/** A picture whose tip marks a location on the map. A tap shows its text. */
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
  readonly text = input('Location');
  readonly picture = input('assets/img/maploc.png');
  /** Height of the picture, in pixels. */
  readonly size = input(55);
  /** Width of the picture, in pixels. Default: its height. */
  readonly width = input<number>();
  /** Whether the middle of the picture marks the location, not its tip. */
  readonly centred = input(false, { transform: booleanAttribute });
  /** Whether the text opens at once. Only one pin's text can be open. */
  readonly opened = input(false, { transform: booleanAttribute });
  /** Whether the text is always visible, above the pin. */
  readonly named = input(false, { transform: booleanAttribute });
  /** Whether a tap on the pin counts as a tap on the map. */
  readonly silent = input(false, { transform: booleanAttribute });
  readonly movable = input(false, { transform: booleanAttribute });
  /** Emits the pin's location during a drag. Set `at` to make the pin snap to a location nearby. */
  readonly moving = output<Point>();
  /** Emits where the user has dropped the pin. Set `at` to keep the pin there. */
  readonly moved = output<Point>();

  private readonly hasNoPopup = computed(() => this.named() || this.silent() || !this.text());

  protected override isWanted(area: AreaMapComponent) {
    return area.reaches(this.at());
  }

  protected draw(leaflet: Leaflet) {
    const size = this.size();
    const touchSize = Math.max(size, MIN_TOUCH_SIZE);
    const icon = leaflet.divIcon({
      html: this.element,
      className: '',
      iconSize: [touchSize, touchSize],
      iconAnchor: [touchSize / 2, this.centred() ? touchSize / 2 : touchSize],
      popupAnchor: [0, this.centred() ? -size / 2 : -size],
    });
    const hasNoPopup = this.hasNoPopup();
    const marker = leaflet.marker([0, 0], {
      icon,
      draggable: this.movable(),
      interactive: this.movable() || !this.silent(),
      keyboard: !hasNoPopup,
      bubblingMouseEvents: this.silent(),
    });
    marker.on('drag', () => this.moving.emit(pointAt(marker.getLatLng())));
    marker.on('dragend', () => {
      this.moved.emit(pointAt(marker.getLatLng()));
      marker.setLatLng(this.at());
    });
    if (hasNoPopup) return marker;
    marker.bindPopup('', { closeButton: false, autoPan: false });
    if (this.opened()) marker.on('add', () => marker.openPopup());
    return marker;
  }

  protected update(marker: Marker) {
    marker.setLatLng(this.at()).setPopupContent(linesOf(this.text()));
  }
}
