import { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: 'boundary-drawing',
    loadComponent: () =>
      import('./boundary/boundary-drawing.component').then((m) => m.BoundaryDrawingComponent),
  },
];
