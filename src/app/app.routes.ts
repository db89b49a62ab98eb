import { Routes } from '@angular/router';
import { workshop } from '../environments/environment';
import { behindLogin, toFirstScreen } from './providers/needs-session';
import { notAvailable } from './providers/not-available';

/** Each feature brings its own table; its code loads when one of its screens is opened. */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: toFirstScreen },
  ...behindLogin([
    {
      path: 'app/tabs',
      loadChildren: () => import('./pages/tabs-page/tabs.routes').then((m) => m.routes),
    },
    {
      path: 'grievance',
      loadChildren: () => import('./pages/grievances/grievances.routes').then((m) => m.routes),
    },
    {
      path: 'map',
      loadChildren: () => import('./pages/map/map.routes').then((m) => m.routes),
    },
    {
      path: 'kostelvimrodi',
      loadChildren: () => import('./pages/kostel-vimrodi/dashboards/dashboards.routes').then((m) => m.routes),
    },
    {
      path: 'potholes',
      loadChildren: () => import('./pages/potholes/potholes.routes').then((m) => m.routes),
    },
    {
      path: 'assesmentsmapping',
      loadComponent: () =>
        import('./pages/assesments-mapping/assesments-mapping.component').then(
          (m) => m.AssesmentsMappingComponent,
        ),
    },
    {
      path: 'roadgatemapping',
      loadComponent: () =>
        import('./pages/road-gate-mapping/road-gate-mapping.component').then(
          (m) => m.RoadGateMappingComponent,
        ),
    },
    {
      path: 'wastemanagment',
      loadChildren: () => import('./pages/waste-processing/waste-processing.routes').then((m) => m.routes),
    },
  ]),
  { path: '', loadChildren: () => import('./pages/login/login.routes').then((m) => m.routes) },
  { path: '', loadChildren: () => import('./pages/general/general.routes').then((m) => m.routes) },
  ...workshop,
  ...behindLogin([
    {
      path: '**',
      canActivate: [notAvailable],
      loadComponent: () => import('./pages/not-available/not-available.page').then((m) => m.NotAvailablePage),
    },
  ]),
];
