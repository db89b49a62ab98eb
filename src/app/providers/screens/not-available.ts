import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { Messages } from '../messages';

/** Guard for unknown addresses. Shows a toast, or `NotAvailablePage` if there is no screen to stay on. */
export const handleUnknownAddress: CanActivateFn = () => {
  const router = inject(Router);
  if (!router.navigated || router.currentNavigation()?.extras.replaceUrl) return true;
  inject(Messages).toast('Not available yet', 3000);
  return false;
};

const RELOAD_OFFER_MS = 10_000;

/** Bypasses the service worker, which would reply even without a connection. */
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
 * Tells the user that a part of the app could not be loaded. If the connection works, the app has probably been
 * updated: then the user can reload it.
 */
export async function reportNotLoaded(messages: Messages, text = 'Failed to open the screen.') {
  if (!(await isReachable()))
    return messages.toast(`${text} Please try again later.`, 3000, { outcome: 'failure' });
  const offer = messages.offerAction(
    `${text} Please reload the app.`,
    'Reload',
    { outcome: 'failure' },
    RELOAD_OFFER_MS,
  );
  if (await offer) location.reload();
}

/** Call it if not even the first screen could be loaded: `src/missing.js` tells the user. */
export const reportNothingLoaded = () => dispatchEvent(new Event('not-loaded'));
