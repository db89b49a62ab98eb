import { Routes } from '@angular/router';

const loadComponent = () => import('./coming-home.component').then((m) => m.ComingHomeComponent);

export const routes: Routes = [
  {
    path: 'selectplant',
    loadComponent,
    data: { title: 'Waste Plants', text: 'Your plants and their daily records will stand here.' },
  },
  {
    path: 'state-home',
    loadComponent,
    data: { title: 'Waste Plants', text: 'The figures of all plants in the state will stand here.' },
  },
];
