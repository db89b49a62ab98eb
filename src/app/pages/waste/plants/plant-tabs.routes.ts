import { Routes } from '@angular/router';

const plants = () => import('./tab-plants.component').then((m) => m.TabPlantsComponent);

/** The plants inside the tabs. */
export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./waste-processing.component').then((m) => m.WasteProcessingComponent),
  },
  { path: 'selectplant', loadComponent: plants },
  { path: 'plant-home', loadComponent: plants },
];
