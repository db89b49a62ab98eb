import { Routes } from '@angular/router';
import { routes as dashboards } from './dashboards/dashboards.routes';
import { ASSETS } from './kinds';

/** The screens for the assets along the roads, such as `/medians`. The prefix `/kostelvimrodi` is optional. */
export const routes: Routes = [
  ...dashboards,
  ...ASSETS.flatMap((assets): Routes => [
    { path: assets.rte, data: { assets }, loadComponent: () => import('./shown/asset-roads.component') },
    {
      path: `${assets.rte}/${assets.work.path}`,
      data: { assets },
      loadComponent: () => import('./shown/capital-work.component'),
    },
  ]),
];
