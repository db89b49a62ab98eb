import { inject } from '@angular/core';
import { CanActivateFn, Router, Routes } from '@angular/router';
import { Messages } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { redirectToFirstScreen } from '@app/providers/screens/login-guards';
import { SessionEndHandler } from '@app/providers/api-service/session-end-handler';
import { TicketsDashboardTwoComponent } from './tickets-dashboard-two/tickets-dashboard-two.component';

/** Keeps users without a position from opening Home: they have logged in at `/login`, not `/userlogin`. */
const needsPosition: CanActivateFn = async () => {
  if (inject(Session).hasPosition()) return true;
  const sessionEndHandler = inject(SessionEndHandler);
  const firstScreen = redirectToFirstScreen();
  // Don't ask while the app is starting: there is no screen yet to show the alert.
  if (!inject(Router).navigated) return firstScreen;
  const leave = await inject(Messages).confirm(
    'Log in with your user name?',
    'Your code opens the grievances only. Home needs your user name and password.',
    'Log in',
    'Stay',
  );
  if (!leave) return firstScreen;
  sessionEndHandler.expire();
  return false;
};

export const routes: Routes = [
  {
    path: '',
    data: { tracksLocation: true },
    canActivate: [needsPosition],
    component: TicketsDashboardTwoComponent,
  },
  { path: 'department', loadComponent: () => import('./tickets-dashbord/tickets-dashbord.component') },
];
