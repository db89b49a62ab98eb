import { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./bsms-home.component').then((m) => m.BsmsHomeComponent),
  },
  { path: 'bsms-map', loadComponent: () => import('./bsms-map.component').then((m) => m.BsmsMapComponent) },
];
