import { Routes } from '@angular/router';
import type { SurveyRow } from './potholes.records';
import type { RoadsOf } from '@app/pages/roads/roads.records';

declare module '@app/providers/screens/screens' {
  interface ScreenRecords {
    '/potholes/PotholesDetails': RoadsOf;
    '/potholes/addpotholes': SurveyRow;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./potholes.component') },
  { path: 'PotholesDetails', loadComponent: () => import('./potholes-details/potholes-details.component') },
  { path: 'addpotholes', loadComponent: () => import('./add-potholes/add-potholes.component') },
];
