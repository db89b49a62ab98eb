import { Routes } from '@angular/router';
import { demoMap } from '@app/ui/map/demo-map/demo-map.route';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    data: { followed: true },
    loadComponent: () => import('./water-bodies').then((m) => m.WaterBodiesComponent),
  },
  demoMap,
];
