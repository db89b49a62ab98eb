import { Routes } from '@angular/router';

export const routes: Routes = ['', 'd2d/list'].map((path) => ({
  path,
  pathMatch: 'full',
  loadComponent: () => import('./door-to-door-mapping/door-to-door-mapping.component'),
}));
