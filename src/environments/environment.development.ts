import { Routes } from '@angular/router';
import { settings } from './settings';

/** Without a phone around it: the web view's own requests, and test data for photos and positions. */
export const environment = { ...settings, production: false };

/** Screens for developers: /blocks shows what screens are made of. */
export const workshop: Routes = [
  { path: 'blocks', loadComponent: () => import('@testing/blocks.page').then((m) => m.BlocksPage) },
];
