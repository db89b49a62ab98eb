import { Routes } from '@angular/router';

const form = () => import('./add-assessment.component').then((m) => m.AddAssessmentComponent);

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./assessment-list.component').then((m) => m.AssessmentListComponent),
  },
  {
    path: 'details/:id',
    loadComponent: () => import('./assessment-details.component').then((m) => m.AssessmentDetailsComponent),
  },
  { path: 'new', loadComponent: form },
  { path: 'edit/:id', loadComponent: form },
  {
    path: 'apartments',
    loadComponent: () => import('./apartments-list.component').then((m) => m.ApartmentsListComponent),
  },
  {
    path: 'apartments/:id/assessments',
    loadComponent: () =>
      import('./apartment-assessments.component').then((m) => m.ApartmentAssessmentsComponent),
  },
  {
    path: 'boundary-drawing',
    loadComponent: () =>
      import('./boundary/boundary-drawing.component').then((m) => m.BoundaryDrawingComponent),
  },
];
