import { Directive, computed, effect, inject } from '@angular/core';
import type { Layer } from 'leaflet';
import { AreaMapComponent, Leaflet } from './area-map.component';

/**
 * Something on the map around it. Inputs that `draw` reads draw it anew; those that `update` reads change it
 * in its place, so that what moves keeps its open text.
 */
@Directive()
export abstract class MapLayer<T extends Layer> {
  constructor() {
    const area = inject(AreaMapComponent);
    const isWanted = computed(() => !!area.sheet() && this.isWanted(area));
    const layer = computed(() => (isWanted() ? this.draw(area.sheet()!.leaflet) : undefined));
    effect((onCleanup) => {
      const drawn = layer();
      if (drawn) onCleanup(() => area.sheet()!.drawn.removeLayer(drawn));
    });
    effect(() => {
      const drawn = layer();
      if (!drawn) return;
      this.update(drawn);
      area.sheet()!.drawn.addLayer(drawn);
    });
  }

  /** Hundreds of small things are only drawn where the user looks. */
  protected isWanted(_area: AreaMapComponent): boolean {
    return true;
  }

  protected abstract draw(leaflet: Leaflet): T;
  protected abstract update(layer: T): void;
}

/** The library takes markup; this makes a text stay a text. */
export function plain(text: string): HTMLElement {
  const element = document.createElement('span');
  element.textContent = text;
  return element;
}
