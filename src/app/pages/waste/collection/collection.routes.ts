import { Routes } from '@angular/router';
import { SECRETARIAT_SEGREGATION, TOWN_SEGREGATION } from './waste-segregation/segregation';
import type { SecretariatGates } from './collection.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/d2dcollections/garbageDtls': SecretariatGates;
  }
}

const loadSegregation = () => import('./waste-segregation/waste-segregation.component');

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
  { path: 'hsehldWstSgrtn', data: { segregationConfig: TOWN_SEGREGATION }, loadComponent: loadSegregation },
  {
    path: 'svmhsehldWstSgrtn',
    data: { segregationConfig: SECRETARIAT_SEGREGATION },
    loadComponent: loadSegregation,
  },
];
