import { Routes } from '@angular/router';
import type { AssetsCounted, RoadsMeasured } from './dashboards.records';

declare module '@app/providers/screens/screens' {
  interface OpenedWith {
    '/kostelvimrodi/roadsData': RoadsMeasured;
    '/kostelvimrodi/dashboard': AssetsCounted;
  }
}

/** The screen "Roads and Assets", and the figures by town that it opens. */
export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./kostel-vimrodi.component').then((m) => m.KostelVimrodiComponent),
  },
  {
    path: 'dashboard',
    loadComponent: () => import('./dashboard.component').then((m) => m.DashboardComponent),
  },
  {
    path: 'potholesData',
    loadComponent: () => import('./potholes-data.component').then((m) => m.PotholesDataComponent),
  },
  {
    path: 'roadsData',
    loadComponent: () => import('./road-details.component').then((m) => m.RoadDetailsComponent),
  },
];
