import { inject } from '@angular/core';
import { CanDeactivateFn, CanMatchFn, Router, Routes, UrlTree } from '@angular/router';
import { Session } from '../api-service/session';
import { NEW_PASSWORD_ADDRESS, firstScreenAddress } from './first-screen';
import { confirmLeaving } from './screens';

export const redirectToFirstScreen = (): UrlTree =>
  inject(Router).parseUrl(firstScreenAddress(inject(Session)));

/** Guard for the second step of a login: choosing a position, or a new password. */
export const needsStartedLogin: CanMatchFn = () => !!inject(Session).user() || redirectToFirstScreen();

/** Guard: users who have to change their password must do that first. */
export const needsChangedPassword: CanMatchFn = () =>
  firstScreenAddress(inject(Session)) !== NEW_PASSWORD_ADDRESS || redirectToFirstScreen();

/** Guard: cancels an unfinished login when the user leaves the screen. */
export const cancelUnfinishedLogin: CanDeactivateFn<unknown> = () => {
  inject(Session).cancelLogin();
  return true;
};

/** Guard for the login screen: redirects users who are logged in. */
export const needsLoggedOutUser: CanMatchFn = () => !inject(Session).isLoggedIn() || redirectToFirstScreen();

export const needsSession: CanMatchFn = () => inject(Session).isLoggedIn() || redirectToFirstScreen();

/** Makes routes require a login, and ask before a half-filled form is left. */
export const requireLogin = (routes: Routes): Routes =>
  routes.map((it) => ({
    ...it,
    canMatch: [needsSession, ...(it.canMatch ?? [])],
    canActivateChild: [confirmLeaving],
  }));
