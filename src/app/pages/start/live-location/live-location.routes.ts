import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: '', loadComponent: () => import('@app/ui/map/map.page').then((m) => m.MapPage) },
  {
    path: 'current-location-fetching',
    data: { tracksLocation: true },
    loadComponent: () => import('./current-location-fetching/current-location-fetching.component'),
  },
];
