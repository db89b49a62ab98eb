import { inject } from '@angular/core';
import { CanMatchFn, Router, Routes } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Session } from '../../providers/api-service/session';

/** Without a position login nothing here may be asked for: log in anew. */
const needsPosition: CanMatchFn = () => {
  const session = inject(Session);
  if (session.open()) return true;
  session.clear();
  inject(NavController).setDirection('root');
  return inject(Router).createUrlTree(['userlogin']);
};

export const routes: Routes = [
  {
    path: '',
    canMatch: [needsPosition],
    loadComponent: () =>
      import('./tickets-dashboard-two/tickets-dashboard-two.component').then(
        (m) => m.TicketsDashboardTwoComponent,
      ),
  },
  {
    path: 'department',
    loadComponent: () =>
      import('./tickets-dashbord/tickets-dashbord.component').then((m) => m.TicketsDashbordComponent),
  },
];
