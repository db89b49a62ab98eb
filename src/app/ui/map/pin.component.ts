import { Component, ElementRef, booleanAttribute, computed, inject, input, output } from '@angular/core';
import type { Marker } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent, Leaflet, pointAt } from './area-map.component';
import { MapLayer, plain } from './map-layer';

/** Smallest size of a pin's touch target, in pixels: about the width of a finger. */
const MIN_TOUCH_SIZE = 48;

/** Puts each line into an element of its own. Otherwise the map library measures the text as one long line. */
function linesOf(text: string): HTMLElement {
  const element = document.createElement('div');
  element.append(...text.split('\n').map(plain));
  return element;
}

/** A picture on the map whose tip marks a location. A tap on it shows its text. */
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
  /** Says what the pin marks. Line breaks are kept. */
  readonly text = input('Location');
  readonly picture = input('assets/img/maploc.png');
  /** Height of the picture, in pixels. */
  readonly size = input(55);
  /** Width of the picture, in pixels. Default: as wide as high. */
  readonly width = input<number>();
  /** Whether the middle of the picture marks the location, not its tip. */
  readonly centred = input(false, { transform: booleanAttribute });
  /**
   * Whether the text opens at once, as after a tap on the pin. The map shows the open text of only one pin at a time.
   */
  readonly opened = input(false, { transform: booleanAttribute });
  /** Whether the text is always visible, above the pin. Use it to tell a few pins apart, such as start and end. */
  readonly named = input(false, { transform: booleanAttribute });
  /** Whether the map gets the taps on the pin. By default, a tap on the pin shows its text. */
  readonly silent = input(false, { transform: booleanAttribute });
  readonly movable = input(false, { transform: booleanAttribute });
  /**
   * Emits the pin's location while the user drags it. If `at` is then set to a location nearby, the pin snaps to it.
   */
  readonly moving = output<Point>();
  /** Emits the location where the user has dropped the pin. Set `at` to it, or the pin returns to its old location. */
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
