import { Routes } from '@angular/router';
import type { RunDone, RunOf } from '@app/pages/daily-work/work.records';
import type { TasksOf } from '@app/town/handed.records';

declare module '@app/providers/screens/screens' {
  interface ScreenRecords {
    '/app/tabs/tickets/Location-Monitoring/sanitary/CategoryWiseRun': TasksOf;
    '/app/tabs/tickets/Location-Monitoring/sanitary/wflw': TasksOf;
    '/app/tabs/tickets/Location-Monitoring/sanitary/workRun': RunOf;
    '/app/tabs/tickets/Location-Monitoring/sanitary/runDetails': RunDone;
  }
}

export const RUNS: Routes = [
  { path: 'sanitary/wflw', loadComponent: () => import('./workflow-list/workflow-list.page') },
  { path: 'sanitary/CategoryWiseRun', loadComponent: () => import('./category-run/category-run.page') },
  { path: 'sanitary/workRun', loadComponent: () => import('./workflow-run/workflow-run.page') },
  { path: 'sanitary/runDetails', loadComponent: () => import('./workflow-details/workflow-details.page') },
];
