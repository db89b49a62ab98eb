import { Type } from '@angular/core';
import { Routes } from '@angular/router';

const importLists = () => import('./water-service.component');
const importForms = () => import('./asset-forms');

const assetRoutes = (
  path: string,
  list: () => Promise<Type<unknown>>,
  form: () => Promise<Type<unknown>>,
): Routes => [
  { path, loadComponent: list },
  { path: `${path}/new`, loadComponent: form },
  { path: `${path}/edit/:id`, loadComponent: form },
];

const importTestForm = () => import('./water-quality-test-form.component');

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => importLists().then((m) => m.WaterServiceComponent) },
  ...assetRoutes(
    'filtration-plants',
    () => importLists().then((m) => m.FiltrationPlantComponent),
    () => importForms().then((m) => m.FiltrationPlantFormComponent),
  ),
  ...assetRoutes(
    'overhead-tanks',
    () => importLists().then((m) => m.OverheadTankComponent),
    () => importForms().then((m) => m.OverheadTankFormComponent),
  ),
  ...assetRoutes(
    'consumer-terminals',
    () => importLists().then((m) => m.ConsumerTerminalComponent),
    () => importForms().then((m) => m.ConsumerTerminalFormComponent),
  ),
  { path: 'water-quality-test/new/:entityType/:entityId', loadComponent: importTestForm },
  { path: 'water-quality-test/edit/:testId', loadComponent: importTestForm },
  {
    path: 'water-quality-test/list/:entityType/:entityId',
    loadComponent: () => import('./water-quality-test-list.component'),
  },
];
