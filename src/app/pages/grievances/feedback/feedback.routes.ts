import { Routes } from '@angular/router';
import type { FeedbackTopic } from '@app/town/tickets/tickets.records';

declare module '@app/providers/screens/screens' {
  interface ScreenRecords {
    '/app/tabs/feedback/questions': FeedbackTopic;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./feedback-lst.page') },
  { path: 'questions', loadComponent: () => import('./create-feedback.page') },
];
