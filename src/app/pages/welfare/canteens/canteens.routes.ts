import { Routes } from '@angular/router';
import type { CanteenLocation } from './canteens.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/kavelo-canteen/details': CanteenLocation;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./kavelo-canteen.component') },
  { path: 'details', loadComponent: () => import('./location-details.component') },
];
