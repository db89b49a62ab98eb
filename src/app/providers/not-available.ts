import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { Messages } from './api-service/messages';

/** An address that no screen answers, from a card, the menu or a notice: says so and stays. */
export const notAvailable: CanActivateFn = () => {
  inject(Messages).toast('Not available yet', 3000);
  const router = inject(Router);
  return router.navigated ? false : router.createUrlTree(['/']);
};
