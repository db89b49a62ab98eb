import { Component, ElementRef, booleanAttribute, computed, inject, input, output } from '@angular/core';
import type { Marker } from 'leaflet';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent, Leaflet, toPoint } from './area-map.component';
import { MapLayer, createTextElement } from './map-layer';

const MIN_TOUCH_SIZE = 48;

/** Wraps each line in an element. Otherwise the map library measures one long line. */
function createPopupContent(text: string): HTMLElement {
  const element = document.createElement('div');
  element.append(...text.split('\n').map(createTextElement));
  return element;
}

/** A picture whose tip marks a location on the map. A tap shows its text. */
@Component({
  selector: 'app-pin',
  template: `
    <img
      [alt]="showsLabel() ? '' : text()"
      [src]="picture()"
      [style.width.px]="width() ?? size()"
      [style.height.px]="size()"
      [style.object-fit]="width() ? 'fill' : null"
    />
    @if (showsLabel()) {
      <span [style.bottom.px]="size()">{{ text() }}</span>
    }
  `,
  host: { '[class.centred]': 'centredOnPoint()' },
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
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly point = input.required<Point>();
  readonly text = input('Location');
  readonly picture = input('assets/img/maploc.png');
  /** Height of the picture, in pixels. */
  readonly size = input(55);
  /** Width of the picture, in pixels. Default: its height. */
  readonly width = input<number>();
  /** Whether the middle of the picture marks the location, not its tip. */
  readonly centredOnPoint = input(false, { transform: booleanAttribute });
  /** Whether the text opens at once. Only one pin's text can be open. */
  readonly opensPopupAtOnce = input(false, { transform: booleanAttribute });
  /** Whether the text is always visible, above the pin. */
  readonly showsLabel = input(false, { transform: booleanAttribute });
  /** Whether a tap on the pin counts as a tap on the map. */
  readonly ignoresTaps = input(false, { transform: booleanAttribute });
  readonly movable = input(false, { transform: booleanAttribute });
  /** Emits the pin's location during a drag. Set `point` to make the pin snap to a location nearby. */
  readonly moving = output<Point>();
  /** Emits where the user has dropped the pin. Set `point` to keep the pin there. */
  readonly moved = output<Point>();

  private readonly hasNoPopup = computed(() => this.showsLabel() || this.ignoresTaps() || !this.text());

  protected override needsDrawing(area: AreaMapComponent) {
    return area.isInDrawnArea(this.point());
  }

  protected createLayer(leaflet: Leaflet) {
    const size = this.size();
    const touchSize = Math.max(size, MIN_TOUCH_SIZE);
    const icon = leaflet.divIcon({
      html: this.hostElement,
      className: '',
      iconSize: [touchSize, touchSize],
      iconAnchor: [touchSize / 2, this.centredOnPoint() ? touchSize / 2 : touchSize],
      popupAnchor: [0, this.centredOnPoint() ? -size / 2 : -size],
    });
    const hasNoPopup = this.hasNoPopup();
    const marker = leaflet.marker([0, 0], {
      icon,
      draggable: this.movable(),
      interactive: this.movable() || !this.ignoresTaps(),
      keyboard: !hasNoPopup,
      bubblingMouseEvents: this.ignoresTaps(),
    });
    marker.on('drag', () => this.moving.emit(toPoint(marker.getLatLng())));
    marker.on('dragend', () => {
      this.moved.emit(toPoint(marker.getLatLng()));
      marker.setLatLng(this.point());
    });
    if (hasNoPopup) return marker;
    marker.bindPopup('', { closeButton: false, autoPan: false });
    if (this.opensPopupAtOnce()) marker.on('add', () => marker.openPopup());
    return marker;
  }

  protected update(marker: Marker) {
    marker.setLatLng(this.point()).setPopupContent(createPopupContent(this.text()));
  }
}
