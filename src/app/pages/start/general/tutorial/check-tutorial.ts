import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { KeyValueStore } from '@app/providers/device/key-value-store';

export const TUTORIAL_SEEN_KEY = 'ion_did_tutorial';

/** Guard: shows the tutorial until the user has skipped it. */
export const checkTutorial: CanActivateFn = async () => {
  const router = inject(Router);
  const isSeen = await inject(KeyValueStore).get(TUTORIAL_SEEN_KEY);
  return !isSeen || router.createUrlTree(['/app/tabs/grievances']);
};
