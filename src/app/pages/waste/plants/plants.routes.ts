import { Routes } from '@angular/router';
import type { PlantDetails, PlantRecord, PlantType } from './plants.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/wastemanagment/selectplant': PlantType;
    '/wastemanagment/addnewplant': PlantDetails;
    '/wastemanagment/plant-home': PlantRecord;
    '/app/tabs/wasteprocessing': PlantRecord;
  }
}

const loadStateHome = () => import('./wp-state-home.component');

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: loadStateHome },
  { path: 'state-home', loadComponent: loadStateHome },
  { path: 'selectplant', loadComponent: () => import('./select-processing-plant.component') },
  { path: 'plant-home', loadComponent: () => import('./wp-plant-home.component') },
  { path: 'ulb-home', loadComponent: () => import('./wm-ulb-home.component') },
  { path: 'addnewplant', loadComponent: () => import('./add-processing-plant.component') },
];

const loadTabPlants = () => import('./tab-plants.component');

/** Screens about plants on which the tab bar stays visible. */
export const tabRoutes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./waste-processing.component') },
  { path: 'selectplant', loadComponent: loadTabPlants },
  { path: 'plant-home', loadComponent: loadTabPlants },
];
