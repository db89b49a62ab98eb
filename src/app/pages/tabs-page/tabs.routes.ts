import { Routes } from '@angular/router';
import { routes as dashboard } from '../work-dashboard/work-dashboard.routes';
import { TabsPage } from './tabs.page';

const feature = (path: string, load: () => Promise<{ routes: Routes }>) => ({
  path,
  loadChildren: () => load().then(({ routes }) => routes),
});

/** The screens inside the tab shell. */
export const routes: Routes = [
  {
    path: '',
    component: TabsPage,
    children: [
      feature(
        'tickets/Location-Monitoring',
        () => import('../Location-Monitoring/location-monitoring.routes'),
      ),
      {
        path: 'tickets/Escalated',
        loadComponent: () =>
          import('../grievances/escalated-grivences/escalated-grivences.component').then(
            (m) => m.EscalatedGrivencesComponent,
          ),
      },
      { path: 'tickets', children: dashboard },
      feature('grievances', () => import('../grievances/grievances.routes')),
      feature('notifications', () => import('../notifications/notifications.routes')),
      feature('home', () => import('../home/home.routes')),
      feature('tavrol', () => import('../tavrol/tavrol.routes')),
      feature('attendance', () => import('../attendance/attendance.routes')),
      feature('commisioners/field/visit', () => import('../commisioner-fld-vst/commisioner-fld-vst.routes')),
      feature('d2dcollections', () => import('../door-to-door-collection/door-to-door-collection.routes')),
      feature('vehicles', () => import('../vts/vts.routes')),
      feature('profile', () => import('../profile/profile.routes')),
      feature('alerts', () => import('../alerts/alerts.routes')),
      {
        path: 'about',
        loadComponent: () => import('../general/about/about.page').then((m) => m.AboutPage),
      },
      {
        path: 'kpi-dashboard',
        loadComponent: () =>
          import('../general/kpi-dashboard/kpi-dashboard.component').then((m) => m.KpiDashboardComponent),
      },
      { path: '', pathMatch: 'full', redirectTo: 'tickets' },
    ],
  },
];
