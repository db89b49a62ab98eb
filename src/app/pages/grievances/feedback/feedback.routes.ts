import { Routes } from '@angular/router';
import type { FeedbackParams } from '@app/town/tickets/tickets.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/feedback/questions': FeedbackParams;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./feedback-lst.page') },
  { path: 'questions', loadComponent: () => import('./create-feedback.page') },
];
