import { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./dustbins').then((m) => m.DustbinHomeComponent),
  },
  { path: 'add', loadComponent: () => import('./dustbins').then((m) => m.AddNewBinComponent) },
  { path: 'details', loadComponent: () => import('./dustbins').then((m) => m.DustbinDtlsComponent) },
];
