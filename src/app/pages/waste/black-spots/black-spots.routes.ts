import { Routes } from '@angular/router';
import type { SpotPosition, SpotToEdit } from './black-spots.records';
import type { Area } from '@app/town/area-figures/area.records';
import type { BlackSpotSummary } from '@app/town/handed.records';

declare module '@app/providers/screens/screens' {
  interface OpenedWith {
    '/BlackSpotMonitoring/add': SpotToEdit;
    '/BlackSpotMonitoring/bsms-map': SpotPosition;
    '/BlackSpotMonitoring/bsms-smry': BlackSpotSummary;
    '/BlackSpotMonitoring': Area;
  }
}

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    data: { followed: true },
    loadComponent: () => import('./bsms-home.component').then((m) => m.BsmsHomeComponent),
  },
  {
    path: 'bsms-smry',
    loadComponent: () => import('./bsms-smry.component').then((m) => m.BsmsSmryComponent),
  },
  {
    path: 'add',
    data: { followed: true },
    loadComponent: () => import('./add-blackspot.component').then((m) => m.AddBlackspotComponent),
  },
  {
    path: 'bsms-dtls',
    loadComponent: () => import('./bsms-dtls.component').then((m) => m.BsmsStateUlbWseDtlsComponent),
  },
  {
    path: 'bsms-map',
    data: { followed: true },
    loadComponent: () => import('./bsms-map.component').then((m) => m.BsmsMapComponent),
  },
];
