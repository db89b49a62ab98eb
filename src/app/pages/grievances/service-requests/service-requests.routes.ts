import { Routes } from '@angular/router';
import type { ServiceTicket } from './service-requests.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/services/details': ServiceTicket;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./ulbservices-lst.page') },
  {
    path: 'details',
    // Ask before the user leaves a half-filled form, even if only the query parameters change.
    runGuardsAndResolvers: 'paramsOrQueryParamsChange',
    loadComponent: () => import('./ulbservices-detail.page'),
  },
  {
    path: 'payment',
    runGuardsAndResolvers: 'paramsOrQueryParamsChange',
    loadComponent: () => import('./service-payment.page'),
  },
  { path: 'payments', loadComponent: () => import('./payments-lst.page') },
  { path: 'inspections', loadComponent: () => import('./inspections.component') },
];
