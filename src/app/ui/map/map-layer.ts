import { Directive, effect, inject } from '@angular/core';
import type { Layer } from 'leaflet';
import { AreaMapComponent, Leaflet } from './area-map.component';

/** Something on the map around it, drawn anew when its inputs change. */
@Directive()
export abstract class MapLayer {
  constructor() {
    const area = inject(AreaMapComponent);
    effect((onCleanup) => {
      const sheet = area.sheet();
      if (!sheet) return;
      const layer = this.draw(sheet.leaflet);
      sheet.drawn.addLayer(layer);
      onCleanup(() => sheet.drawn.removeLayer(layer));
    });
  }

  protected abstract draw(leaflet: Leaflet): Layer;
}

/** The library takes markup; this makes a text stay a text. */
export function plain(text: string): HTMLElement {
  const element = document.createElement('span');
  element.textContent = text;
  return element;
}
