import { Type } from '@angular/core';
import { Routes } from '@angular/router';

const lists = () => import('./water-service.component');
const forms = () => import('./asset-forms');

const asset = (
  path: string,
  list: () => Promise<Type<unknown>>,
  form: () => Promise<Type<unknown>>,
): Routes => [
  { path, loadComponent: list },
  { path: `${path}/new`, loadComponent: form },
  { path: `${path}/edit/:id`, loadComponent: form },
];

const testForm = () => import('./water-quality-test-form.component');

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => lists().then((m) => m.WaterServiceComponent) },
  ...asset(
    'filtration-plants',
    () => lists().then((m) => m.FiltrationPlantComponent),
    () => forms().then((m) => m.FiltrationPlantFormComponent),
  ),
  ...asset(
    'overhead-tanks',
    () => lists().then((m) => m.OverheadTankComponent),
    () => forms().then((m) => m.OverheadTankFormComponent),
  ),
  ...asset(
    'consumer-terminals',
    () => lists().then((m) => m.ConsumerTerminalComponent),
    () => forms().then((m) => m.ConsumerTerminalFormComponent),
  ),
  { path: 'water-quality-test/new/:entityType/:entityId', loadComponent: testForm },
  { path: 'water-quality-test/edit/:testId', loadComponent: testForm },
  {
    path: 'water-quality-test/list/:entityType/:entityId',
    loadComponent: () => import('./water-quality-test-list.component'),
  },
];
