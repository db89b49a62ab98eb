import { Routes } from '@angular/router';
import type { DogOf } from './dogs.records';

declare module '@app/providers/screens/screens' {
  interface OpenedWith {
    '/dog-birth-control/dbc-smry': DogOf;
  }
}

export const routes: Routes = [
  {
    path: 'add-dogs',
    data: { followed: true },
    loadComponent: () => import('./add-dogs.component').then((m) => m.AddDogsComponent),
  },
  {
    path: '',
    pathMatch: 'full',
    data: { followed: true },
    loadComponent: () => import('./dbc-home.component').then((m) => m.DbcHomeComponent),
  },
  {
    path: 'dbc-smry',
    data: { followed: true },
    loadComponent: () => import('./dbc-smry.component').then((m) => m.DbcSmryComponent),
  },
  {
    path: 'abc-dtls',
    loadComponent: () => import('./abc-ste-ulb-wse-dtls.component').then((m) => m.ABCSteUlbWseDtlsComponent),
  },
];
