import { Routes } from '@angular/router';
import { UserLoginComponent } from './user-login/user-login.component';

const screens: Routes = [
  { path: 'otp', loadComponent: () => import('./usr-otp/usr-otp.component').then((m) => m.UsrOtpComponent) },
  {
    path: 'update',
    loadComponent: () => import('./app-update/app-update.component').then((m) => m.AppUpdateComponent),
  },
  // a first visit starts here: it comes with the app's main file
  { path: 'userlogin', component: UserLoginComponent },
  {
    path: 'pstn',
    loadComponent: () => import('./pstn-login/pstn-login.component').then((m) => m.PstnLoginComponent),
  },
  {
    path: 'updatepassword',
    loadComponent: () =>
      import('./update-password/update-password.component').then((m) => m.UpdatePasswordComponent),
  },
  {
    path: 'forgetpasswrd',
    loadComponent: () => import('./forgot-pwd/forgot-pwd.component').then((m) => m.ForgotPwdComponent),
  },
];

/** The screens before the app. Each answers at its own address and below `login`. */
export const routes: Routes = [
  ...screens,
  {
    path: 'login',
    children: [
      { path: '', loadComponent: () => import('./login-page/login.page').then((m) => m.LoginPage) },
      ...screens,
    ],
  },
];
