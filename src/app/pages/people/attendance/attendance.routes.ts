import { Routes } from '@angular/router';
import type { WorkerListParams } from './attendance.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/attendance/attendanceDtls': WorkerListParams;
  }
}

export const routes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: () => import('./attendance_dtls/attendance-dtls.component') },
  { path: 'attendanceDtls', loadComponent: () => import('./attendance.component') },
  { path: 'svmattendanceDtls', loadComponent: () => import('./svm-attendance/svm-attendance.component') },
  {
    path: 'svmattendance',
    loadComponent: () => import('./svm-wise-attendance/svm-wise-attendance.component'),
  },
  {
    path: 'employeattendance',
    loadComponent: () => import('./employeattendance/employeattendance.component'),
  },
];
