import type { Location } from '@angular/common';

// What the framework and the UI kit keep to themselves and may change with any version: then the tests beside this fail.
// Some of it is used where it belongs, and tried by the tests there and by the journeys: the camera's input in
// `device/camera.ts`, the classes of what opens in `overlay-parts.ts` and `ui/sheet/`, the scrolling part of a screen
// in `ui/paged-list/`, and panes and drags of the map library in `ui/map/`.

/** The place of the screen in sight in the browser's history. */
export const placeInHistory = (history: Location) =>
  (history.getState() as { ɵrouterPageId?: number } | null)?.ɵrouterPageId ?? 0;

/** Names a modal for screen readers. The kit itself reads a name before there is any content. */
export const nameModal = (modal: HTMLIonModalElement, name: string) =>
  modal.shadowRoot?.querySelector('[role=dialog]')?.setAttribute('aria-label', name);

/** The side menu while it is open. */
export const openMenu = () => document.querySelector<HTMLIonMenuElement>('ion-menu.show-menu');

/** The icons that the kit has at hand, by name. */
export const knownIcons = ((window as { Ionicons?: { map: Map<string, string> } }).Ionicons ??= {
  map: new Map(),
}).map;
