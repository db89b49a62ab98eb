import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { Messages } from '../messages';

/**
 * Guard for addresses that no screen has. If a card, the menu or a push notification leads to one, the user stays on
 * the current screen, and a toast says "Not available yet". If the app was opened at such an address, or a login leads
 * there, a screen says so instead.
 */
export const notAvailable: CanActivateFn = () => {
  const router = inject(Router);
  if (!router.navigated || router.currentNavigation()?.extras.replaceUrl) return true;
  inject(Messages).toast('Not available yet', 3000);
  return false;
};

/** Milliseconds to offer "Reload". If the user tries again meanwhile, the screen may open, so the offer closes. */
const OFFER_MS = 10_000;

/** Whether the app's web server can be reached. Bypasses the service worker, which replies even when offline. */
const isReachable = () =>
  fetch(document.baseURI, {
    method: 'HEAD',
    headers: { 'ngsw-bypass': '' },
    cache: 'no-store',
    signal: AbortSignal.timeout(5000),
  }).then(
    ({ ok }) => ok,
    () => false,
  );

/**
 * Tells the user that the code of a screen, or of another part of the app, could not be loaded. Without a connection to
 * the web server, they can only try again later. With one, a newer version has probably replaced the missing file, so a
 * reload is offered.
 */
export async function notLoaded(messages: Messages, text = 'Failed to open the screen.') {
  if (!(await isReachable()))
    return messages.toast(`${text} Please try again later.`, 3000, { outcome: 'failure' });
  const offer = messages.offer(`${text} Please reload the app.`, 'Reload', { outcome: 'failure' }, OFFER_MS);
  if (await offer) location.reload();
}

/** Call it if not even the first screen could be loaded: `src/missing.js`, a part of index.html, tells the user. */
export const nothingLoaded = () => dispatchEvent(new Event('not-loaded'));
