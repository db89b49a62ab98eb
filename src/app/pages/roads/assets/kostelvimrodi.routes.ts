import { Type } from '@angular/core';
import { Routes } from '@angular/router';
import { routes as dashboards } from './dashboards/dashboards.routes';

/** The roads with one kind of asset, and the form for capital works on them. */
const assets = (path: string, form: string, load: () => Promise<Type<unknown>[]>): Routes => [
  { path, loadComponent: () => load().then(([list]) => list) },
  { path: `${path}/${form}`, loadComponent: () => load().then(([, work]) => work) },
];

/** The programme for roads and what stands along them: at its addresses below `kostelvimrodi`, and without that. */
export const routes: Routes = [
  ...dashboards,
  ...assets('drains', 'adddrains', () =>
    import('./drains').then((m) => [m.DrainsComponent, m.AddDrainsComponent]),
  ),
  ...assets('footpath', 'addfootpath', () =>
    import('./foot-paths').then((m) => [m.FootPathsComponent, m.AddfootpathsComponent]),
  ),
  ...assets('medians', 'addmedians', () =>
    import('./medians').then((m) => [m.MediansComponent, m.AddMediansComponent]),
  ),
  ...assets('plantation', 'addplantation', () =>
    import('./plantation').then((m) => [m.PlantationComponent, m.AddPlantationComponent]),
  ),
  ...assets('streetlights', 'addstreetlights', () =>
    import('./street-lights').then((m) => [m.StreetLightsComponent, m.AddStreetlighsComponent]),
  ),
  ...assets('ugd', 'addugds', () =>
    import('./underground-drains').then((m) => [
      m.UndergroundDrainsComponent,
      m.AddUndergroundDrainsComponent,
    ]),
  ),
];
