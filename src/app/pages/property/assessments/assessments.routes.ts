import { Routes } from '@angular/router';

const form = () => import('./add-assessment.component');

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./assessment-list.component') },
  { path: 'details/:id', loadComponent: () => import('./assessment-details.component') },
  { path: 'new', loadComponent: form },
  { path: 'edit/:id', loadComponent: form },
  { path: 'apartments', loadComponent: () => import('./apartments-list.component') },
  { path: 'apartments/:id/assessments', loadComponent: () => import('./apartment-assessments.component') },
  { path: 'boundary-drawing', loadComponent: () => import('./boundary/boundary-drawing.component') },
];
