import { Routes } from '@angular/router';
import { PLACES } from './places/places.routes';
import { PLANTS } from './plants/plants.routes';
import { RUNS } from './runs/runs.routes';

/** Daily sanitation work: tasks and their runs, plants, and the places where work is done. */
export const routes: Routes = [
  ...RUNS,
  ...PLANTS,
  ...PLACES,
  {
    path: 'Construction',
    loadComponent: () =>
      import('../grievances/construction/construction.component').then((m) => m.ConstructionComponent),
  },
];
