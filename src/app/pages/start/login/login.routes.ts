import { Routes } from '@angular/router';
import {
  cancelUnfinishedLogin,
  needsStartedLogin,
  needsLoggedOutUser,
  needsChangedPassword,
} from '@app/providers/screens/login-guards';
import { UserLoginComponent } from './user-login/user-login.component';
import type { VersionDetail } from '@app/providers/version-check';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/update': VersionDetail;
  }
}

const loginScreens: Routes = [
  { path: 'otp', title: 'OTP Verification', loadComponent: () => import('./usr-otp/usr-otp.component') },
  { path: 'update', title: 'Update', loadComponent: () => import('./app-update/app-update.component') },
  { path: 'userlogin', title: 'Login', canMatch: [needsLoggedOutUser], component: UserLoginComponent },
  {
    path: 'pstn',
    title: 'Select Position',
    canMatch: [needsStartedLogin, needsChangedPassword],
    canDeactivate: [cancelUnfinishedLogin],
    loadComponent: () => import('./pstn-login/pstn-login.component'),
  },
  {
    path: 'updatepassword',
    title: 'Update Password',
    canMatch: [needsStartedLogin],
    canDeactivate: [cancelUnfinishedLogin],
    loadComponent: () => import('./update-password/update-password.component'),
  },
  {
    path: 'forgetpasswrd',
    title: 'Unable to login?',
    loadComponent: () => import('./forgot-pwd/forgot-pwd.component'),
  },
];

/** The login screens. Most have two addresses, such as `/otp` and `/login/otp`. */
export const routes: Routes = [
  ...loginScreens,
  {
    path: 'login',
    children: [
      { path: '', title: 'Login', loadComponent: () => import('./login-page/login.page') },
      ...loginScreens,
    ],
  },
];
