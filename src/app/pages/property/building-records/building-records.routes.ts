import { Routes } from '@angular/router';
import type { ConstructionRecord } from './tavrol.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/tavrol/details': ConstructionRecord;
  }
}

export const routes: Routes = [
  { path: '', loadComponent: () => import('./tavrol.component') },
  { path: 'details', loadComponent: () => import('./details-page/details-page.component') },
];
