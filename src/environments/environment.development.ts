import { Routes } from '@angular/router';
import { settings } from './settings';

/** Settings for `npm start`, in a browser: `PhotoService` and `LocationFetchService` return test data. */
export const environment = { ...settings, production: false };

/** Extra routes during development: /blocks is the gallery of building blocks. */
export const devRoutes: Routes = [
  { path: 'blocks', loadComponent: () => import('@testing/blocks.page').then((m) => m.BlocksPage) },
];
