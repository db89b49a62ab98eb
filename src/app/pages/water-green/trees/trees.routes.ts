import { Routes } from '@angular/router';
import { demoMap } from '@app/ui/map/demo-map/demo-map.route';
import type { GcRoad, GcTreePoint } from './trees.records';

declare module '@app/providers/screens' {
  interface OpenedWith {
    '/green-coverage/add': GcRoad;
    '/green-coverage/details': GcTreePoint;
  }
}

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./gc-home.component').then((m) => m.GcHomeComponent),
  },
  { path: 'add', loadComponent: () => import('./add-gc.component').then((m) => m.AddGcComponent) },
  {
    path: 'details',
    loadComponent: () => import('./gc-details.component').then((m) => m.GcDetailsComponent),
  },
  demoMap,
];
