import { Routes } from '@angular/router';
import { feature, hasSubPath } from './feature';
import { routes as dashboard } from './pages/start/dashboard/dashboard.routes';
import { demoMapRoutesInTabs } from './pages/start/demo-map/demo-map.routes';
import { TabsPage } from './pages/start/tabs/tabs.page';

/** The screens that show the tab bar. */
export const routes: Routes = [
  {
    path: '',
    component: TabsPage,
    children: [
      ...demoMapRoutesInTabs,
      feature('tickets/Location-Monitoring', () => import('./pages/daily-work/daily-work.routes')),
      {
        path: 'tickets/Escalated',
        loadComponent: () =>
          import('./pages/grievances/tickets/escalated-grivences/escalated-grivences.component'),
      },
      { path: 'tickets', children: dashboard },
      feature('grievances', () => import('./pages/grievances/tickets/tickets.routes')),
      feature('notifications', () => import('./pages/start/notifications/notifications.routes')),
      feature('home', () => import('./pages/start/counts/counts.routes')),
      feature('tavrol', () => import('./pages/property/building-records/building-records.routes')),
      feature('attendance', () => import('./pages/people/attendance/attendance.routes')),
      feature('commisioners/field/visit', () => import('./pages/people/field-visits/field-visits.routes')),
      feature('d2dcollections', () => import('./pages/waste/collection/collection.routes')),
      feature('vehicles', () => import('./pages/waste/vehicles/vehicles.routes')),
      { ...feature('tax', () => import('./pages/property/taxes/taxes.routes')), canMatch: [hasSubPath] },
      feature('wasteprocessing', () =>
        import('./pages/waste/plants/plants.routes').then((m) => ({ routes: m.tabRoutes })),
      ),
      feature('services', () => import('./pages/grievances/service-requests/service-requests.routes')),
      feature('feedback', () => import('./pages/grievances/feedback/feedback.routes')),
      feature('kavelo-canteen', () => import('./pages/welfare/canteens/canteens.routes')),
      feature('profile', () => import('./pages/start/profile/profile.routes')),
      feature('alerts', () => import('./pages/start/alerts/alerts.routes')),
      { path: 'about', loadComponent: () => import('./pages/start/general/about/about.page') },
      {
        path: 'kpi-dashboard',
        loadComponent: () => import('./pages/start/general/kpi-dashboard/kpi-dashboard.component'),
      },
      { path: 'current-location-fetching', redirectTo: '/map/current-location-fetching' },
      { path: '', pathMatch: 'full', redirectTo: 'tickets' },
    ],
  },
];
