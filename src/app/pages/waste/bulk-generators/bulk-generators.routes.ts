import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: 'home', loadComponent: () => import('./bulk-generators').then((m) => m.BwgHomeComponent) },
  { path: 'add-bwg', loadComponent: () => import('./bulk-generators').then((m) => m.AddBwgComponent) },
  { path: 'details', loadComponent: () => import('./bulk-generators').then((m) => m.BwgDtlsComponent) },
];
