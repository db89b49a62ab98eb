import { Routes } from '@angular/router';
import type { RoadOrWork } from './potholes.records';
import type { RoadArea } from '@app/pages/roads/roads.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/potholes/PotholesDetails': RoadArea;
    '/potholes/addpotholes': RoadOrWork;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./potholes.component') },
  { path: 'PotholesDetails', loadComponent: () => import('./potholes-details/potholes-details.component') },
  { path: 'addpotholes', loadComponent: () => import('./add-potholes/add-potholes.component') },
];
