import { Routes } from '@angular/router';
import type { SelectedAssetKind, SelectedRoads } from './dashboards.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/kostelvimrodi/roadsData': SelectedRoads;
    '/kostelvimrodi/dashboard': SelectedAssetKind;
  }
}

/** The screen "Roads and Assets", and the figures by town that it opens. */
export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./kostel-vimrodi.component') },
  { path: 'dashboard', loadComponent: () => import('./dashboard.component') },
  { path: 'potholesData', loadComponent: () => import('./potholes-data.component') },
  { path: 'roadsData', loadComponent: () => import('./road-details.component') },
];
