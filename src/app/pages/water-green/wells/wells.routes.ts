import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: '', pathMatch: 'full', data: { followed: true }, loadComponent: () => import('./wells') },
];
