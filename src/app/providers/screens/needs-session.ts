import { inject } from '@angular/core';
import { CanDeactivateFn, CanMatchFn, Router, Routes, UrlTree } from '@angular/router';
import { Session } from '../api-service/session';
import { NEW_PASSWORD, firstScreen } from './first-screen';
import { mayLeave } from './screens';

export const toFirstScreen = (): UrlTree => inject(Router).parseUrl(firstScreen(inject(Session)));

/** Guard for the second step of a login: choosing a position, or a new password. */
export const needsAccount: CanMatchFn = () => !!inject(Session).user() || toFirstScreen();

/** Guard: users who have to change their password must do that first. */
export const needsOwnPassword: CanMatchFn = () =>
  firstScreen(inject(Session)) !== NEW_PASSWORD || toFirstScreen();

/** Guard: cancels an unfinished login when the user leaves the screen. */
export const leavesAccount: CanDeactivateFn<unknown> = () => {
  inject(Session).closeAccount();
  return true;
};

/** Guard for the login screen: redirects users who are logged in. */
export const needsLogin: CanMatchFn = () => !inject(Session).isLoggedIn() || toFirstScreen();

export const needsSession: CanMatchFn = () => inject(Session).isLoggedIn() || toFirstScreen();

/** Makes routes require a login, and ask before a half-filled form is left. */
export const behindLogin = (routes: Routes): Routes =>
  routes.map((it) => ({
    ...it,
    canMatch: [needsSession, ...(it.canMatch ?? [])],
    canActivateChild: [mayLeave],
  }));
