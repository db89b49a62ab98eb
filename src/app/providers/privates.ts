import type { Location } from '@angular/common';

// This file uses internals of the framework and the UI kit. Any new version may change them: then `privates.spec.ts`
// fails. Other files use internals, too, which their own tests and the end-to-end tests cover. Examples:
// `device/camera.ts` (the camera's input), `messages.ts` (the box of a toast), `overlay-parts.ts` and `ui/sheet/` (the
// classes of modals and alerts), `ui/paged-list/` (the scrolling part of a screen), and `ui/map/` (panes and drags of
// the map library).

/** The index of the current screen in the browser's history. */
export const placeInHistory = (history: Location) =>
  (history.getState() as { ɵrouterPageId?: number } | null)?.ɵrouterPageId ?? 0;

/** Sets a modal's name for screen readers. The UI kit can't: it looks for a name before the modal has any content. */
export const nameModal = (modal: HTMLIonModalElement, name: string) =>
  modal.shadowRoot?.querySelector('[role=dialog]')?.setAttribute('aria-label', name);

/** Returns the side menu if it is open, otherwise null. */
export const openMenu = () => document.querySelector<HTMLIonMenuElement>('ion-menu.show-menu');

/** The icons that are registered with the UI kit, by name. */
export const knownIcons = ((window as { Ionicons?: { map: Map<string, string> } }).Ionicons ??= {
  map: new Map(),
}).map;
