import { Routes } from '@angular/router';

const unassessed = () => import('./requests.pages').then((m) => m.unAssessedPage);

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: unassessed },
  { path: 'unassessed', loadComponent: unassessed },
  { path: 'underassessed', loadComponent: () => import('./requests.pages').then((m) => m.underAssessedPage) },
];
