import { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./assessment-list.component').then((m) => m.AssessmentListComponent),
  },
  {
    path: 'boundary-drawing',
    loadComponent: () =>
      import('./boundary/boundary-drawing.component').then((m) => m.BoundaryDrawingComponent),
  },
];
