import { Routes } from '@angular/router';
import type { OpenedPoint, RoadWithOwner } from './trees.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/green-coverage/add': RoadWithOwner;
    '/green-coverage/details': OpenedPoint;
  }
}

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    data: { tracksLocation: true },
    loadComponent: () => import('./gc-home.component'),
  },
  { path: 'add', data: { tracksLocation: true }, loadComponent: () => import('./add-gc.component') },
  { path: 'details', data: { tracksLocation: true }, loadComponent: () => import('./gc-details.component') },
];
