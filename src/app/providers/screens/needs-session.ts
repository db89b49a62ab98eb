import { inject } from '@angular/core';
import { CanDeactivateFn, CanMatchFn, Router, Routes, UrlTree } from '@angular/router';
import { Session } from '../api-service/session';
import { NEW_PASSWORD, firstScreen } from './first-screen';
import { mayLeave } from './screens';

/** Where the app opens when no address is given, and when one is closed to this login. */
export const toFirstScreen = (): UrlTree => inject(Router).parseUrl(firstScreen(inject(Session)));

/** For what a login does before it leads into the app. */
export const needsAccount: CanMatchFn = () => !!inject(Session).user() || toFirstScreen();

/** A password that has to change comes before everything else. */
export const needsOwnPassword: CanMatchFn = () =>
  firstScreen(inject(Session)) !== NEW_PASSWORD || toFirstScreen();

/** Who goes back there has given the login up. Closing the app is no way back: it goes on. */
export const leavesAccount: CanDeactivateFn<unknown> = () => {
  inject(Session).closeAccount();
  return true;
};

/** The login is for who isn't in the app yet. */
export const needsLogin: CanMatchFn = () => !inject(Session).entered() || toFirstScreen();

export const needsSession: CanMatchFn = () => inject(Session).entered() || toFirstScreen();

/** Screens that show a user's work: nobody gets there without a login, also not on the way back. */
export const behindLogin = (routes: Routes): Routes =>
  routes.map((it) => ({
    ...it,
    canMatch: [needsSession, ...(it.canMatch ?? [])],
    canActivateChild: [mayLeave],
  }));
