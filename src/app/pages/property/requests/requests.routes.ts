import { Routes } from '@angular/router';

const unassessed = () => import('./requests.pages').then((m) => m.unAssessedPage);

/** The screens with requests to assess properties. */
export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: unassessed },
  { path: 'unassessed', loadComponent: unassessed },
  { path: 'underassessed', loadComponent: () => import('./requests.pages').then((m) => m.underAssessedPage) },
];
