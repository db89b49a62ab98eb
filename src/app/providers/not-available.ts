import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { Messages } from './api-service/messages';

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

/** Of a screen whose code doesn't come, over a weak network. */
export const NOT_LOADED = 'Failed to open the screen. Please try again later.';

export function notLoaded() {
  inject(Messages).toast(NOT_LOADED, 3000, { outcome: 'failure' });
}
