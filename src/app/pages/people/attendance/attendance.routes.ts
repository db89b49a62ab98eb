import { Routes } from '@angular/router';
import type { SecretariatDay } from './attendance.records';

declare module '@app/providers/screens/screens' {
  interface OpenedWith {
    '/app/tabs/attendance/attendanceDtls': SecretariatDay;
  }
}

export const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () =>
      import('./attendance_dtls/attendance-dtls.component').then((m) => m.AttendanceDtlsComponent),
  },
  {
    path: 'attendanceDtls',
    loadComponent: () => import('./attendance.component').then((m) => m.AttendanceComponent),
  },
  {
    path: 'svmattendanceDtls',
    loadComponent: () =>
      import('./svm-attendance/svm-attendance.component').then((m) => m.SvmAttendanceComponent),
  },
  {
    path: 'svmattendance',
    loadComponent: () =>
      import('./svm-wise-attendance/svm-wise-attendance.component').then((m) => m.SvmWiseAttendanceComponent),
  },
  {
    path: 'employeattendance',
    loadComponent: () =>
      import('./employeattendance/employeattendance.component').then((m) => m.EmployeattendanceComponent),
  },
];
