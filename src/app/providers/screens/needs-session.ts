import { inject } from '@angular/core';
import { CanDeactivateFn, CanMatchFn, Router, Routes, UrlTree } from '@angular/router';
import { Session } from '../api-service/session';
import { NEW_PASSWORD, firstScreen } from './first-screen';
import { mayLeave } from './screens';

/** Redirects to the user's first screen, if the app is opened without an address, or a guard refuses the address. */
export const toFirstScreen = (): UrlTree => inject(Router).parseUrl(firstScreen(inject(Session)));

/** Guard for the second step of a login: choosing a position, or a new password. */
export const needsAccount: CanMatchFn = () => !!inject(Session).user() || toFirstScreen();

/** Guard: users who have to change their password must do that first. */
export const needsOwnPassword: CanMatchFn = () =>
  firstScreen(inject(Session)) !== NEW_PASSWORD || toFirstScreen();

/** Guard: if the user leaves the screen before the login is finished, cancels the login. */
export const leavesAccount: CanDeactivateFn<unknown> = () => {
  inject(Session).closeAccount();
  return true;
};

/** Guard for the login screen: users who are logged in already go to their first screen. */
export const needsLogin: CanMatchFn = () => !inject(Session).entered() || toFirstScreen();

export const needsSession: CanMatchFn = () => inject(Session).entered() || toFirstScreen();

/** Adds guards to routes: they need a login, and the user is asked before a half-filled form is left. */
export const behindLogin = (routes: Routes): Routes =>
  routes.map((it) => ({
    ...it,
    canMatch: [needsSession, ...(it.canMatch ?? [])],
    canActivateChild: [mayLeave],
  }));
