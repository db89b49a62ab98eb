import { Routes } from '@angular/router';

/** Daily readings of water plants, and figures of waste plants. */
export const PLANT_ROUTES: Routes = [
  { path: 'category/wtp', loadComponent: () => import('./wtp/wtp.page') },
  { path: 'category/stp', loadComponent: () => import('./stp-form/stp-form.page') },
];
