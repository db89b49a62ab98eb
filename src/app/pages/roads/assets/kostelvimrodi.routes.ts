import { Type } from '@angular/core';
import { Routes } from '@angular/router';
import { routes as dashboards } from './dashboards/dashboards.routes';

/** A register and its form for capital works. */
const register = (path: string, form: string, load: () => Promise<Type<unknown>[]>): Routes => [
  { path, loadComponent: () => load().then(([list]) => list) },
  { path: `${path}/${form}`, loadComponent: () => load().then(([, work]) => work) },
];

/** The programme for roads and what stands along them: at its addresses below `kostelvimrodi`, and without that. */
export const routes: Routes = [
  ...dashboards,
  ...register('drains', 'adddrains', () =>
    import('./drains').then((m) => [m.DrainsComponent, m.AddDrainsComponent]),
  ),
  ...register('footpath', 'addfootpath', () =>
    import('./foot-paths').then((m) => [m.FootPathsComponent, m.AddfootpathsComponent]),
  ),
  ...register('medians', 'addmedians', () =>
    import('./medians').then((m) => [m.MediansComponent, m.AddMediansComponent]),
  ),
  ...register('plantation', 'addplantation', () =>
    import('./plantation').then((m) => [m.PlantationComponent, m.AddPlantationComponent]),
  ),
  ...register('streetlights', 'addstreetlights', () =>
    import('./street-lights').then((m) => [m.StreetLightsComponent, m.AddStreetlighsComponent]),
  ),
  ...register('ugd', 'addugds', () =>
    import('./underground-drains').then((m) => [
      m.UndergroundDrainsComponent,
      m.AddUndergroundDrainsComponent,
    ]),
  ),
];
