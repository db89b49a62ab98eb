import type { Location } from '@angular/common';

/**
 * Everything in this file relies on internals of the framework or the UI kit, which any new version may change. If one
 * does, `privates.spec.ts` fails. Some other files use internals, too, such as `device/camera.ts`, `messages.ts`,
 * `overlay-parts.ts`, `ui/sheet/`, `ui/paged-list/` and `ui/map/`: their own tests or the end-to-end tests cover that.
 */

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
