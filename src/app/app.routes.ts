import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: 'blank', loadComponent: () => import('./pages/blank').then((m) => m.BlankComponent) },
];
