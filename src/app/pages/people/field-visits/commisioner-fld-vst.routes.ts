import { Routes } from '@angular/router';
import { demoMap } from '@app/ui/map/demo-map/demo-map.route';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./commisioner-fld-vst.component').then((m) => m.CommisionerFldVstComponent),
  },
  {
    path: 'state-wise',
    loadComponent: () =>
      import('./commisioner-state-wise-fld-vist/commisioner-state-wise-fld-vist.component').then(
        (m) => m.CommisionerStateWiseFldVistComponent,
      ),
  },
  {
    path: 'ulb-wise',
    loadComponent: () =>
      import('./commisioner-ulb-wise/commisioner-ulb-wise.component').then(
        (m) => m.CommisionerUlbWiseComponent,
      ),
  },
  demoMap,
];
