import { Routes } from '@angular/router';
import type { SpotOnMap, SpotToEdit } from './black-spots.records';
import type { Area } from '@app/town/area-figures/area.records';
import type { BlackSpotSummary } from '@app/town/screen-params.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/BlackSpotMonitoring/add': SpotToEdit;
    '/BlackSpotMonitoring/bsms-map': SpotOnMap;
    '/BlackSpotMonitoring/bsms-smry': BlackSpotSummary;
    '/BlackSpotMonitoring': Area;
  }
}

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    data: { tracksLocation: true },
    loadComponent: () => import('./bsms-home.component'),
  },
  { path: 'bsms-smry', loadComponent: () => import('./bsms-smry.component') },
  { path: 'add', data: { tracksLocation: true }, loadComponent: () => import('./add-blackspot.component') },
  { path: 'bsms-dtls', loadComponent: () => import('./bsms-dtls.component') },
  { path: 'bsms-map', data: { tracksLocation: true }, loadComponent: () => import('./bsms-map.component') },
];
