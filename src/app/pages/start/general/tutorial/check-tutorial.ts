import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { KeyValueStore } from '@app/providers/device/key-value-store';

export const SEEN = 'ion_did_tutorial';

/** Guard: shows the tutorial until the user has skipped it. */
export const checkTutorial: CanActivateFn = async () => {
  const router = inject(Router);
  const seen = await inject(KeyValueStore).get(SEEN);
  return !seen || router.createUrlTree(['/app/tabs/grievances']);
};
