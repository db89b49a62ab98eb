import { Routes } from '@angular/router';
import type { CompletedTaskParams, TaskParams } from '@app/pages/daily-work/work.records';
import type { TaskListParams } from '@app/town/screen-params.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/tickets/Location-Monitoring/sanitary/CategoryWiseRun': TaskListParams;
    '/app/tabs/tickets/Location-Monitoring/sanitary/wflw': TaskListParams;
    '/app/tabs/tickets/Location-Monitoring/sanitary/workRun': TaskParams;
    '/app/tabs/tickets/Location-Monitoring/sanitary/runDetails': CompletedTaskParams;
  }
}

export const RUN_ROUTES: Routes = [
  { path: 'sanitary/wflw', loadComponent: () => import('./workflow-list/workflow-list.page') },
  { path: 'sanitary/CategoryWiseRun', loadComponent: () => import('./category-run/category-run.page') },
  { path: 'sanitary/workRun', loadComponent: () => import('./workflow-run/workflow-run.page') },
  { path: 'sanitary/runDetails', loadComponent: () => import('./workflow-details/workflow-details.page') },
];
