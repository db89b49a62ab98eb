import { Routes } from '@angular/router';
import { workshop } from '../environments/environment';
import { routes as login } from './pages/login/login.routes';
import { routes as tabs } from './pages/tabs-page/tabs.routes';
import { behindLogin, toFirstScreen } from './providers/needs-session';
import { notAvailable } from './providers/not-available';

/**
 * Each feature brings its own table; its code loads when one of its screens is opened. Only the login and the
 * dashboard, where work starts, come with the app's main file: a weak network takes long for many small ones.
 */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: toFirstScreen },
  ...behindLogin([
    { path: 'app/tabs', children: tabs },
    {
      path: 'grievance',
      loadChildren: () => import('./pages/grievances/grievances.routes').then((m) => m.routes),
    },
    {
      path: 'map',
      loadChildren: () => import('./pages/map/map.routes').then((m) => m.routes),
    },
    {
      path: 'apartments',
      loadChildren: () => import('./pages/apartments/apartments.routes').then((m) => m.routes),
    },
    {
      path: 'zelt',
      loadChildren: () => import('./pages/zelt/zelt.routes').then((m) => m.routes),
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
  ]),
  ...login,
  { path: '', loadChildren: () => import('./pages/general/general.routes').then((m) => m.routes) },
  ...workshop,
  ...behindLogin([
    {
      // Its screens open one another without their prefix. Whatever else begins like that stands above.
      matcher: ([first]) => ({ consumed: first?.path === 'kostelvimrodi' ? [first] : [] }),
      loadChildren: () => import('./pages/kostel-vimrodi/kostelvimrodi.routes').then((m) => m.routes),
    },
    {
      path: '**',
      canActivate: [notAvailable],
      loadComponent: () => import('./pages/not-available/not-available.page').then((m) => m.NotAvailablePage),
    },
  ]),
];
