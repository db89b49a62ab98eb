import { Routes } from '@angular/router';
import type { DogOf } from './dogs.records';

declare module '@app/providers/screens/screens' {
  interface ScreenRecords {
    '/dog-birth-control/dbc-smry': DogOf;
  }
}

export const routes: Routes = [
  { path: 'add-dogs', data: { followed: true }, loadComponent: () => import('./add-dogs.component') },
  {
    path: '',
    pathMatch: 'full',
    data: { followed: true },
    loadComponent: () => import('./dbc-home.component'),
  },
  { path: 'dbc-smry', data: { followed: true }, loadComponent: () => import('./dbc-smry.component') },
  { path: 'abc-dtls', loadComponent: () => import('./abc-ste-ulb-wse-dtls.component') },
];
