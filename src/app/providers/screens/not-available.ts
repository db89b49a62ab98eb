import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { Messages } from '../messages';

/**
 * An address that no screen answers, from a card, the menu or a notice: says so and stays. An app that was
 * opened there, or a login that leads there, has nowhere to stay, and shows a screen that says it.
 */
export const notAvailable: CanActivateFn = () => {
  const router = inject(Router);
  if (!router.navigated || router.currentNavigation()?.extras.replaceUrl) return true;
  inject(Messages).toast('Not available yet', 3000);
  return false;
};

/** Not for longer: the next try may open the screen below the offer. */
const OFFER_MS = 10_000;

/** Whether the place that the app comes from can be reached; past the service worker, which always answers. */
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
 * The code of a screen hasn't come, or of something else. Over a weak network it may come later; an app that is older
 * than what the server has now gets it only when it is loaded anew.
 */
export async function notLoaded(messages: Messages, text = 'Failed to open the screen.') {
  if (!(await isReachable()))
    return messages.toast(`${text} Please try again later.`, 3000, { outcome: 'failure' });
  const offer = messages.offer(`${text} Please reload the app.`, 'Reload', { outcome: 'failure' }, OFFER_MS);
  if (await offer) location.reload();
}

/** Not even the first screen has come, nor may a message's code: src/missing.js says it. */
export const nothingLoaded = () => dispatchEvent(new Event('not-loaded'));
