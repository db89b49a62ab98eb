import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: '', pathMatch: 'full', data: { tracksLocation: true }, loadComponent: () => import('./wells') },
];
