import { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./potholes.component').then((m) => m.PotholesComponent),
  },
  {
    path: 'PotholesDetails',
    loadComponent: () =>
      import('./potholes-details/potholes-details.component').then((m) => m.PotholesDetailsComponent),
  },
  {
    path: 'addpotholes',
    loadComponent: () => import('./add-potholes/add-potholes.component').then((m) => m.AddPotholesComponent),
  },
];
