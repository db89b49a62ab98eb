import type { Location } from '@angular/common';

/** This file uses internals of the framework and the UI kit. If they change, `internals.spec.ts` fails. */

/** The index of the current screen in the browser's history. */
export const historyIndex = (history: Location) =>
  (history.getState() as { ɵrouterPageId?: number } | null)?.ɵrouterPageId ?? 0;

export const setModalLabel = (modal: HTMLIonModalElement, name: string) =>
  modal.shadowRoot?.querySelector('[role=dialog]')?.setAttribute('aria-label', name);

/** The side menu if it is open, otherwise null. */
export const findOpenMenu = () => document.querySelector<HTMLIonMenuElement>('ion-menu.show-menu');

/** The UI kit looks up icons by name in this map. */
export const iconsByName = ((window as { Ionicons?: { map: Map<string, string> } }).Ionicons ??= {
  map: new Map(),
}).map;
