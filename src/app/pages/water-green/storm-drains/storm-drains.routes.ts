import { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./storm-drains').then((m) => m.StromWaterHomeComponent),
  },
  {
    path: 'add-strom-water',
    loadComponent: () => import('./storm-drains').then((m) => m.AddStromWaterComponent),
  },
  {
    path: 'details',
    loadComponent: () => import('./storm-drains').then((m) => m.StromWaterDetailsComponent),
  },
];
