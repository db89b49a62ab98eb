import { Routes } from '@angular/router';
import { checkTutorial } from './tutorial/check-tutorial';

export const routes: Routes = [
  {
    path: 'tutorial',
    canActivate: [checkTutorial],
    loadComponent: () => import('./tutorial/tutorial.page').then((m) => m.TutorialPage),
  },
  { path: 'account', loadComponent: () => import('./account/account.page').then((m) => m.AccountPage) },
  { path: 'signup', loadComponent: () => import('./signup/signup.page').then((m) => m.SignupPage) },
  { path: 'support', loadComponent: () => import('./support/support.page').then((m) => m.SupportPage) },
];
