import { Routes } from '@angular/router';
import type { NewPlaceParams } from '@app/town/screen-params.records';
import type { AssignmentParams, CategoryTaskCount, PlaceParams, PlaceListParams } from './places.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails': PlaceListParams;
    '/app/tabs/tickets/Location-Monitoring/sanitary/CreateTask': NewPlaceParams;
    '/app/tabs/tickets/Location-Monitoring/sanitary/categoryRunDetails': PlaceParams;
    '/app/tabs/tickets/Location-Monitoring/sanitary/Assignment/CategoryWise': CategoryTaskCount;
    '/app/tabs/tickets/Location-Monitoring/sanitary/AssignPage': AssignmentParams;
  }
}

const importPlaceCategoriesPage = () => import('./ulb-dashbord/ulb-dashbord.page');

export const PLACE_ROUTES: Routes = [
  { path: '', pathMatch: 'full', loadComponent: importPlaceCategoriesPage },
  { path: 'sanitary/category', loadComponent: importPlaceCategoriesPage },
  {
    path: 'sanitary/CategoryDetails',
    loadComponent: () => import('./category-details/category-details.page'),
  },
  { path: 'sanitary/CreateTask', loadComponent: () => import('./add-place/add-place.page') },
  {
    path: 'sanitary/categoryRunDetails',
    loadComponent: () => import('./workflow-run-details/workflow-run-details.page'),
  },
  { path: 'sanitary/reports', loadComponent: () => import('./workflow-reports/workflow-reports.page') },
  {
    path: 'sanitary/Assignment/Schedule',
    loadComponent: () => import('./category-wise-list/category-wise-list.page'),
  },
  {
    path: 'sanitary/Assignment/CategoryWise',
    loadComponent: () => import('./schedule-assignment/schedule-assignment.page'),
  },
  { path: 'sanitary/AssignPage', loadComponent: () => import('./assign-page/assign-page.page') },
];
