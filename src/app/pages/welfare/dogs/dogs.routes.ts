import { Routes } from '@angular/router';
import type { OpenedDog } from './dogs.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/dog-birth-control/dbc-smry': OpenedDog;
  }
}

export const routes: Routes = [
  { path: 'add-dogs', data: { tracksLocation: true }, loadComponent: () => import('./add-dogs.component') },
  {
    path: '',
    pathMatch: 'full',
    data: { tracksLocation: true },
    loadComponent: () => import('./dbc-home.component'),
  },
  { path: 'dbc-smry', data: { tracksLocation: true }, loadComponent: () => import('./dbc-smry.component') },
  { path: 'abc-dtls', loadComponent: () => import('./abc-ste-ulb-wse-dtls.component') },
];
