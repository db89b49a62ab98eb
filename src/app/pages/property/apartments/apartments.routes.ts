import { Routes } from '@angular/router';

export const routes: Routes = [
  ...['', 'list'].map((path) => ({
    path,
    pathMatch: 'full' as const,
    loadComponent: () => import('./apartmentlst/apartmentlst.component').then((m) => m.ApartmentlstComponent),
  })),
  {
    path: 'details',
    loadComponent: () =>
      import('./apartmentdtls/apartmentdtls.component').then((m) => m.ApartmentdtlsComponent),
  },
];
