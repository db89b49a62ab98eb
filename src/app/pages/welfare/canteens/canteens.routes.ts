import { Routes } from '@angular/router';
import { demoMap } from '@app/ui/map/demo-map/demo-map.route';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./kavelo-canteen.component').then((m) => m.KaveloCanteenComponent),
  },
  {
    path: 'details',
    loadComponent: () => import('./location-details.component').then((m) => m.LocationDetailsComponent),
  },
  demoMap,
];
