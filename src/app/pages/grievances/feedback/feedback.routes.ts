import { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./feedback-lst.page').then((m) => m.FeedbackLstPage),
  },
  {
    path: 'questions',
    loadComponent: () => import('./create-feedback.page').then((m) => m.CreateFeedbackPage),
  },
];
