import { Routes } from '@angular/router';
import type { GrievanceListParams, TicketCategoryParams } from '@app/town/tickets/tickets.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/grievance/Category': TicketCategoryParams;
    '/app/tabs/grievances': GrievanceListParams;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./grievance-lst/grievance-lst.page') },
  {
    path: 'images',
    loadComponent: () =>
      import('@app/town/tickets/grievance-images.component').then((m) => m.GrievanceImagesComponent),
  },
  {
    path: 'details',
    // Ask before the user leaves a half-filled form, even if only the ticket's id in the address changes.
    runGuardsAndResolvers: 'paramsOrQueryParamsChange',
    loadComponent: () => import('./details/grievance-detail.page'),
  },
  { path: 'Category', loadComponent: () => import('./category/select-category.component') },
  { path: 'Escalated', loadComponent: () => import('./escalated-grivences/escalated-grivences.component') },
  { path: 'Ulbsvms/List', loadComponent: () => import('./ulbs-svms-list/ulbs-svms-list.component') },
  { path: 'search', loadComponent: () => import('./search-grievance/search-grievance.component') },
  { path: 'header', loadComponent: () => import('./pelvane-grvnces/pelvane-grvnces.component') },
];
