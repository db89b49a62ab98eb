import { Routes } from '@angular/router';
import { devRoutes } from '@environment';
import { createFeatureRoute, hasSubPath } from './feature';
import { demoMapRoutes } from './pages/start/demo-map/demo-map.routes';
import { routes as login } from './pages/start/login/login.routes';
import { routes as tabs } from './tabs.routes';
import { requireLogin, redirectToFirstScreen } from './providers/screens/login-guards';
import { addressAliases } from './providers/screens/address-aliases';
import { handleUnknownAddress } from './providers/screens/not-available';

/**
 * Each feature has its own route table, whose code is loaded when one of its screens is opened. Only the login and the
 * dashboard are in the main bundle, because loading many small files takes long on a weak network.
 */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: redirectToFirstScreen },
  ...requireLogin([
    { path: 'app/tabs', children: tabs },
    createFeatureRoute('grievance', () => import('./pages/grievances/tickets/tickets.routes')),
    createFeatureRoute('map', () => import('./pages/start/live-location/live-location.routes')),
    createFeatureRoute('potholes', () => import('./pages/roads/potholes/potholes.routes')),
    createFeatureRoute('assesmentsmapping', () => import('./pages/roads/assessments/assessments.routes')),
    createFeatureRoute('roadgatemapping', () => import('./pages/roads/gates/gates.routes')),
    createFeatureRoute('apartments', () => import('./pages/property/apartments/apartments.routes')),
    createFeatureRoute('assessments', () => import('./pages/property/assessments/assessments.routes')),
    createFeatureRoute('planning', () => import('./pages/property/requests/requests.routes')),
    createFeatureRoute('zelt', () => import('./pages/waste/door-tags/door-tags.routes')),
    createFeatureRoute('BlackSpotMonitoring', () => import('./pages/waste/black-spots/black-spots.routes')),
    createFeatureRoute('wastemanagment', () => import('./pages/waste/plants/plants.routes')),
    createFeatureRoute('monuments', () => import('./pages/waste/monuments/monuments.routes')),
    {
      ...createFeatureRoute(
        'bulkwaste',
        () => import('./pages/waste/bulk-generators/bulk-generators.routes'),
      ),
      canMatch: [hasSubPath],
    },
    createFeatureRoute('dustbin', () => import('./pages/waste/dustbins/dustbins.routes')),
    createFeatureRoute(
      'strom-water-drains',
      () => import('./pages/water-green/storm-drains/storm-drains.routes'),
    ),
    createFeatureRoute('green-coverage', () => import('./pages/water-green/trees/trees.routes')),
    createFeatureRoute('parks', () => import('./pages/water-green/parks/parks.routes')),
    createFeatureRoute('public-wells', () => import('./pages/water-green/wells/wells.routes')),
    createFeatureRoute('water-bodies', () => import('./pages/water-green/water-bodies/water-bodies.routes')),
    createFeatureRoute('water-service', () => import('./pages/water-green/supply/supply.routes')),
    createFeatureRoute('dog-birth-control', () => import('./pages/welfare/dogs/dogs.routes')),
  ]),
  ...login,
  createFeatureRoute('', () => import('./pages/start/general/general.routes')),
  ...devRoutes,
  ...requireLogin([
    { path: '', children: demoMapRoutes },
    { path: 'not-sent/:next', loadComponent: () => import('./pages/start/not-sent/not-sent.page') },
    {
      // The prefix `kostelvimrodi` is optional, because these screens open each other with and without it. So this
      // route matches any address, and must come after all features.
      matcher: ([first]) => ({ consumed: first?.path === 'kostelvimrodi' ? [first] : [] }),
      loadChildren: () => import('./pages/roads/assets/assets.routes').then((m) => m.routes),
    },
    addressAliases,
    {
      path: '**',
      canActivate: [handleUnknownAddress],
      loadComponent: () => import('./pages/start/not-available/not-available.page'),
    },
  ]),
];
