import { Routes } from '@angular/router';
import type { CommissionerVisitsParams } from './field-visits.records';
import type { VisitListParams } from '@app/town/screen-params.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/commisioners/field/visit/state-wise': VisitListParams;
    '/app/tabs/commisioners/field/visit/ulb-wise': CommissionerVisitsParams;
  }
}

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    data: { tracksLocation: true },
    loadComponent: () => import('./commisioner-fld-vst.component'),
  },
  {
    path: 'state-wise',
    loadComponent: () =>
      import('./commisioner-state-wise-fld-vist/commisioner-state-wise-fld-vist.component'),
  },
  { path: 'ulb-wise', loadComponent: () => import('./commisioner-ulb-wise/commisioner-ulb-wise.component') },
];
