import { Routes } from '@angular/router';

const loadComponent = () => import('../not-available/not-available.page').then((m) => m.NotAvailablePage);

/** The first screens of two roles, until they are there. */
export const routes: Routes = [
  { path: 'selectplant', loadComponent },
  { path: 'state-home', loadComponent },
];
