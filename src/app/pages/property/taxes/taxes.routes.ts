import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: 'svm', loadComponent: () => import('./taxes.pages').then((m) => m.MunicipalTaxesComponent) },
  { path: 'ulb', loadComponent: () => import('./taxes.pages').then((m) => m.UlbMncplTaxesComponent) },
  { path: 'state', loadComponent: () => import('./taxes.pages').then((m) => m.StateMncplTaxesComponent) },
];
