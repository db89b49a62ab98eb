import { Directive, computed, effect, inject } from '@angular/core';
import type { Layer } from 'leaflet';
import { AreaMapComponent, Leaflet } from './area-map.component';

/**
 * Base class of everything on an `AreaMapComponent`. `draw()` creates the layer, `update()` sets its location and
 * texts.
 *
 * Don't read inputs in `draw()` that change often: each change replaces the layer and closes its open text.
 */
@Directive()
export abstract class MapLayer<T extends Layer> {
  constructor() {
    const area = inject(AreaMapComponent);
    const isWanted = computed(() => !!area.openMap() && this.isWanted(area));
    const layer = computed(() => (isWanted() ? this.draw(area.openMap()!.leaflet) : undefined));
    effect((onCleanup) => {
      const drawn = layer();
      if (drawn) onCleanup(() => area.openMap()!.drawn.removeLayer(drawn));
    });
    effect(() => {
      const drawn = layer();
      if (!drawn) return;
      this.update(drawn);
      area.openMap()!.drawn.addLayer(drawn);
    });
  }

  /** Whether to draw the layer now. Pins far outside the visible area return false. */
  protected isWanted(_area: AreaMapComponent): boolean {
    return true;
  }

  protected abstract draw(leaflet: Leaflet): T;
  protected abstract update(layer: T): void;
}

/** Wraps a text in an element. The map library would interpret a string as HTML. */
export function plain(text: string): HTMLElement {
  const element = document.createElement('span');
  element.textContent = text;
  return element;
}
