import { inject } from '@angular/core';
import { CanMatchFn, RedirectFunction, Router, Routes } from '@angular/router';
import { Session } from './api-service/session';
import { firstScreen } from './first-screen';
import { mayLeave } from './screens';

export const needsSession: CanMatchFn = () =>
  inject(Session).entered() || inject(Router).createUrlTree(['userlogin']);

/** Where the app opens when no address is given. */
export const toFirstScreen: RedirectFunction = () => {
  const user = inject(Session).user();
  return inject(Router).parseUrl(user ? firstScreen(user) : 'userlogin');
};

/** Screens that show a user's work: nobody gets there without a login, also not on the way back. */
export const behindLogin = (routes: Routes): Routes =>
  routes.map((it) => ({ ...it, canMatch: [needsSession], canActivateChild: [mayLeave] }));
