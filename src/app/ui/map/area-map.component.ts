import {
  Component,
  DestroyRef,
  ElementRef,
  ViewEncapsulation,
  afterNextRender,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import type { FeatureGroup, Map } from 'leaflet';
import { environment } from '../../../environments/environment';
import { Point } from '../../providers/point';

export type Leaflet = typeof import('leaflet');

/**
 * A street map that fills its space. What is drawn on it stands between its tags: pins, dots, lines.
 * Without a centre the view holds all of them.
 */
@Component({
  selector: 'app-area-map',
  template: '',
  styleUrl: './area-map.component.css',
  encapsulation: ViewEncapsulation.None,
  // A sheet or a swipe back around the map would take its drags for their own.
  host: { '(touchstart)': '$event.stopPropagation()', '(mousedown)': '$event.stopPropagation()' },
})
export class AreaMapComponent {
  readonly centre = input<Point>();
  /** How near the view is at most: 3 the continent, 18 the house. */
  readonly zoom = input(18);

  /** The map, once its library has come. */
  readonly sheet = signal<{ leaflet: Leaflet; map: Map; drawn: FeatureGroup } | undefined>(undefined);

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const destroy = inject(DestroyRef);

    afterNextRender(async () => {
      const leaflet = (await import('leaflet')).default;
      if (destroy.destroyed) return;
      const map = leaflet.map(element, {
        attributionControl: false,
        zoomControl: false,
        minZoom: 3,
        maxZoom: 18,
      });
      leaflet.control.zoom({ position: 'bottomright' }).addTo(map);
      leaflet.tileLayer(environment.tiles).addTo(map);
      const drawn = leaflet.featureGroup().addTo(map);
      drawn.on('layeradd', () => untracked(() => this.fit()));
      const resized = new ResizeObserver(() => map.invalidateSize());
      resized.observe(element);
      destroy.onDestroy(() => {
        resized.disconnect();
        map.remove();
      });
      this.sheet.set({ leaflet, map, drawn });
    });

    effect(() => {
      const centre = this.centre();
      if (centre) this.sheet()?.map.setView(centre, this.zoom());
    });
  }

  private fit() {
    const { map, drawn } = this.sheet()!;
    if (!this.centre()) map.fitBounds(drawn.getBounds(), { maxZoom: this.zoom() });
  }
}
