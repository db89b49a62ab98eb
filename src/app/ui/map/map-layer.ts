import { Directive, computed, effect, inject } from '@angular/core';
import type { Layer } from 'leaflet';
import { AreaMapComponent, Leaflet } from './area-map.component';

/**
 * Base class of everything on an `AreaMapComponent`. `createLayer()` creates the layer, `update()` sets its location and
 * texts.
 *
 * Don't read inputs in `createLayer()` that change often: each change replaces the layer and closes its open text.
 */
@Directive()
export abstract class MapLayer<T extends Layer> {
  constructor() {
    const area = inject(AreaMapComponent);
    const isNeeded = computed(() => !!area.openMap() && this.needsDrawing(area));
    const layer = computed(() => (isNeeded() ? this.createLayer(area.openMap()!.leaflet) : undefined));
    effect((onCleanup) => {
      const currentLayer = layer();
      if (currentLayer) onCleanup(() => area.openMap()!.layers.removeLayer(currentLayer));
    });
    effect(() => {
      const currentLayer = layer();
      if (!currentLayer) return;
      this.update(currentLayer);
      area.openMap()!.layers.addLayer(currentLayer);
    });
  }

  /** Whether to draw the layer now. Pins far outside the visible area return false. */
  protected needsDrawing(_area: AreaMapComponent): boolean {
    return true;
  }

  protected abstract createLayer(leaflet: Leaflet): T;
  protected abstract update(layer: T): void;
}

/** Wraps a text in an element. The map library would interpret a string as HTML. */
export function createTextElement(text: string): HTMLElement {
  const element = document.createElement('span');
  element.textContent = text;
  return element;
}
