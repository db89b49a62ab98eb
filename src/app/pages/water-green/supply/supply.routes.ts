import { Type } from '@angular/core';
import { Routes } from '@angular/router';

const importLists = () => import('./water-service.component');
const importForms = () => import('./asset-forms');

const createAssetRoutes = (
  path: string,
  list: () => Promise<Type<unknown>>,
  form: () => Promise<Type<unknown>>,
): Routes => [
  { path, loadComponent: list },
  { path: `${path}/new`, loadComponent: form },
  { path: `${path}/edit/:id`, loadComponent: form },
];

const importWaterTestForm = () => import('./water-quality-test-form.component');

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => importLists().then((m) => m.WaterServiceComponent) },
  ...createAssetRoutes(
    'filtration-plants',
    () => importLists().then((m) => m.FiltrationPlantComponent),
    () => importForms().then((m) => m.FiltrationPlantFormComponent),
  ),
  ...createAssetRoutes(
    'overhead-tanks',
    () => importLists().then((m) => m.OverheadTankComponent),
    () => importForms().then((m) => m.OverheadTankFormComponent),
  ),
  ...createAssetRoutes(
    'consumer-terminals',
    () => importLists().then((m) => m.ConsumerTerminalComponent),
    () => importForms().then((m) => m.ConsumerTerminalFormComponent),
  ),
  { path: 'water-quality-test/new/:entityType/:entityId', loadComponent: importWaterTestForm },
  { path: 'water-quality-test/edit/:testId', loadComponent: importWaterTestForm },
  {
    path: 'water-quality-test/list/:entityType/:entityId',
    loadComponent: () => import('./water-quality-test-list.component'),
  },
];
