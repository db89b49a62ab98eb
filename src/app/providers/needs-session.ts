import { inject } from '@angular/core';
import { CanMatchFn, Router } from '@angular/router';
import { Session } from './api-service/session';

/** Stands before every screen that shows a user's work: without a readable user record, log in. */
export const needsSession: CanMatchFn = () =>
  !!inject(Session).user() || inject(Router).createUrlTree(['userlogin']);
