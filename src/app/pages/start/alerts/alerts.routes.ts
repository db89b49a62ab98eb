import { Routes } from '@angular/router';

export const routes: Routes = [
  { path: '', loadComponent: () => import('./alerts-lst/alerts-lst.page') },
  { path: 'session/:sessionId', loadComponent: () => import('./alerts-detail/alerts-detail.page') },
];
