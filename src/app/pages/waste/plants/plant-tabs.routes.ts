import { Routes } from '@angular/router';
import type { PlantRecord } from './plants.records';

declare module '@app/providers/screens/screens' {
  interface OpenedWith {
    '/app/tabs/wasteprocessing': PlantRecord;
  }
}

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
