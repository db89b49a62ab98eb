import { Routes } from '@angular/router';
import { checkTutorial } from './tutorial/check-tutorial';

export const routes: Routes = [
  { path: 'tutorial', canActivate: [checkTutorial], loadComponent: () => import('./tutorial/tutorial.page') },
  { path: 'account', loadComponent: () => import('./account/account.page') },
  { path: 'signup', loadComponent: () => import('./signup/signup.page') },
  { path: 'support', loadComponent: () => import('./support/support.page') },
];
