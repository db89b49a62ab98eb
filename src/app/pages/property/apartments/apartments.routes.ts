import { Routes } from '@angular/router';
import type { ApartmentItem } from './apartments.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/apartments/details': ApartmentItem;
  }
}

export const routes: Routes = [
  ...['', 'list'].map((path) => ({
    path,
    pathMatch: 'full' as const,
    loadComponent: () => import('./apartmentlst/apartmentlst.component'),
  })),
  { path: 'details', loadComponent: () => import('./apartmentdtls/apartmentdtls.component') },
];
