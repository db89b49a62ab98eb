import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: '', loadComponent: () => import('./tavrol.component').then((m) => m.TavrolComponent) },
  {
    path: 'details',
    loadComponent: () => import('./details-page/details-page.component').then((m) => m.DetailsPageComponent),
  },
];
