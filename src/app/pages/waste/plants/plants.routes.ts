import { Routes } from '@angular/router';
import type { PlantDetails, PlantRecord, PlantType } from './plants.records';

declare module '@app/providers/screens/screens' {
  interface OpenedWith {
    '/wastemanagment/selectplant': PlantType;
    '/wastemanagment/addnewplant': PlantDetails;
    '/wastemanagment/plant-home': PlantRecord;
    '/app/tabs/wasteprocessing': PlantRecord;
  }
}

const stateHome = () => import('./wp-state-home.component').then((m) => m.WpStateHomeComponent);

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: stateHome },
  { path: 'state-home', loadComponent: stateHome },
  {
    path: 'selectplant',
    loadComponent: () =>
      import('./select-processing-plant.component').then((m) => m.SelectProcessingPlantComponent),
  },
  {
    path: 'plant-home',
    loadComponent: () => import('./wp-plant-home.component').then((m) => m.WpPlantHomeComponent),
  },
  {
    path: 'ulb-home',
    loadComponent: () => import('./wm-ulb-home.component').then((m) => m.WmUlbHomeComponent),
  },
  {
    path: 'addnewplant',
    loadComponent: () =>
      import('./add-processing-plant.component').then((m) => m.AddProcessingPlantComponent),
  },
];

const plants = () => import('./tab-plants.component').then((m) => m.TabPlantsComponent);

/** Screens about plants on which the tab bar stays visible. */
export const inTabs: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./waste-processing.component').then((m) => m.WasteProcessingComponent),
  },
  { path: 'selectplant', loadComponent: plants },
  { path: 'plant-home', loadComponent: plants },
];
