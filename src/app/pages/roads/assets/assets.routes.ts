import { Routes } from '@angular/router';
import { routes as dashboards } from './dashboards/dashboards.routes';
import { ASSET_KINDS } from './kinds';

/** The screens for the assets along the roads, such as `/medians`. The prefix `/kostelvimrodi` is optional. */
export const routes: Routes = [
  ...dashboards,
  ...ASSET_KINDS.flatMap((assetKind): Routes => [
    {
      path: assetKind.rte,
      data: { assetKind },
      loadComponent: () => import('./shown/asset-roads.component'),
    },
    {
      path: `${assetKind.rte}/${assetKind.capitalWorkForm.path}`,
      data: { assetKind },
      loadComponent: () => import('./shown/capital-work.component'),
    },
  ]),
];
