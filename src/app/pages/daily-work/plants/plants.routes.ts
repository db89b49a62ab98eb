import { Routes } from '@angular/router';

/** What plants measure. */
export const PLANTS: Routes = [
  {
    path: 'category/wtp',
    loadComponent: () => import('./wtp/wtp.page').then((m) => m.WTPPage),
  },
  {
    path: 'category/stp',
    loadComponent: () => import('./stp-form/stp-form.page').then((m) => m.StpFormPage),
  },
];
