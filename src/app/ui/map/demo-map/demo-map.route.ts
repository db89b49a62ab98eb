import { Route } from '@angular/router';

/** Stands in the tables of the features that have a map of samples. */
export const demoMap: Route = {
  path: 'map',
  loadComponent: () => import('./demo-map.component').then((m) => m.DemoMapComponent),
};
