import { Routes } from '@angular/router';

const loadComponent = () => import('./vehicleDetails/vehicle-details.page').then((m) => m.VehicleDetailsPage);

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent },
  { path: 'vehicleDetails', loadComponent },
];
