import { Routes } from '@angular/router';
import type { NewPlaceOf } from '@app/town/handed.records';

declare module '@app/providers/screens' {
  interface OpenedWith {
    '/app/tabs/tickets/Location-Monitoring/sanitary/CreateTask': NewPlaceOf;
  }
}

/** What plants measure, and new places. */
export const PLANTS: Routes = [
  {
    path: 'category/wtp',
    loadComponent: () => import('./wtp/wtp.page').then((m) => m.WTPPage),
  },
  {
    path: 'category/stp',
    loadComponent: () => import('./stp-form/stp-form.page').then((m) => m.StpFormPage),
  },
  {
    path: 'sanitary/CreateTask',
    loadComponent: () => import('./create-task/create-task.page').then((m) => m.CreateTaskPage),
  },
];
