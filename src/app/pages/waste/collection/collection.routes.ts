import { Routes } from '@angular/router';
import { OF_SECRETARIATS, OF_TOWNS } from './waste-segregation/segregation';
import type { GatesOf } from './collection.records';

declare module '@app/providers/screens/screens' {
  interface ScreenRecords {
    '/app/tabs/d2dcollections/garbageDtls': GatesOf;
  }
}

const segregation = () => import('./waste-segregation/waste-segregation.component');

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./door-to-door-collection.component') },
  {
    path: 'ward-sachivalyam',
    loadComponent: () => import('./ward-sachivalayam-details/ward-sachivalayam-details.component'),
  },
  {
    path: 'garbageDtls',
    loadComponent: () => import('./garbage-collection-dtls/garbage-collection-dtls.component'),
  },
  { path: 'hsehldWstSgrtn', data: { segregation: OF_TOWNS }, loadComponent: segregation },
  { path: 'svmhsehldWstSgrtn', data: { segregation: OF_SECRETARIATS }, loadComponent: segregation },
];
