import { inject } from '@angular/core';
import { CanMatchFn, RedirectFunction, Router } from '@angular/router';
import { Session } from './api-service/session';
import { firstScreen } from './first-screen';

/** Stands before every screen that shows a user's work, also on the way back through old addresses. */
export const needsSession: CanMatchFn = () =>
  inject(Session).entered() || inject(Router).createUrlTree(['userlogin']);

/** Where the app opens when no address is given. */
export const toFirstScreen: RedirectFunction = () => {
  const user = inject(Session).user();
  return inject(Router).parseUrl(user ? firstScreen(user) : 'userlogin');
};
