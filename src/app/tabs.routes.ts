import { Routes } from '@angular/router';
import { createFeatureRoute, hasSubPath } from './feature';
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
      createFeatureRoute('tickets/Location-Monitoring', () => import('./pages/daily-work/daily-work.routes')),
      {
        path: 'tickets/Escalated',
        loadComponent: () =>
          import('./pages/grievances/tickets/escalated-grivences/escalated-grivences.component'),
      },
      { path: 'tickets', children: dashboard },
      createFeatureRoute('grievances', () => import('./pages/grievances/tickets/tickets.routes')),
      createFeatureRoute('notifications', () => import('./pages/start/notifications/notifications.routes')),
      createFeatureRoute('home', () => import('./pages/start/counts/counts.routes')),
      createFeatureRoute('tavrol', () => import('./pages/property/building-records/building-records.routes')),
      createFeatureRoute('attendance', () => import('./pages/people/attendance/attendance.routes')),
      createFeatureRoute(
        'commisioners/field/visit',
        () => import('./pages/people/field-visits/field-visits.routes'),
      ),
      createFeatureRoute('d2dcollections', () => import('./pages/waste/collection/collection.routes')),
      createFeatureRoute('vehicles', () => import('./pages/waste/vehicles/vehicles.routes')),
      {
        ...createFeatureRoute('tax', () => import('./pages/property/taxes/taxes.routes')),
        canMatch: [hasSubPath],
      },
      createFeatureRoute('wasteprocessing', () =>
        import('./pages/waste/plants/plants.routes').then((m) => ({ routes: m.tabRoutes })),
      ),
      createFeatureRoute(
        'services',
        () => import('./pages/grievances/service-requests/service-requests.routes'),
      ),
      createFeatureRoute('feedback', () => import('./pages/grievances/feedback/feedback.routes')),
      createFeatureRoute('kavelo-canteen', () => import('./pages/welfare/canteens/canteens.routes')),
      createFeatureRoute('profile', () => import('./pages/start/profile/profile.routes')),
      createFeatureRoute('alerts', () => import('./pages/start/alerts/alerts.routes')),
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
