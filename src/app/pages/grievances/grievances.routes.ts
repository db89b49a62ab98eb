import { Routes } from '@angular/router';
import { demoMap } from '../../ui/map/demo-map/demo-map.route';

export const routes: Routes = [
  {
    path: 'Category',
    loadComponent: () =>
      import('./category/select-category.component').then((m) => m.SelectCategoryComponent),
  },
  {
    path: 'images',
    loadComponent: () =>
      import('./grievance-images/grievance-images.component').then((m) => m.GrievanceImagesComponent),
  },
  {
    path: 'details',
    loadComponent: () => import('./details/grievance-detail.page').then((m) => m.GrievanceDetailPage),
  },
  demoMap,
];
