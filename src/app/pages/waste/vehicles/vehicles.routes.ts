import { Routes } from '@angular/router';

const loadComponent = () => import('./vehicleDetails/vehicle-details.page');

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent },
  { path: 'vehicleDetails', loadComponent },
];
