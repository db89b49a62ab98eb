import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/tickets', 'commissioner', 'Secretary Attendance'],
  ['/app/tabs/tickets', 'secretary', 'Week off'],
  ['/app/tabs/tickets/department', 'commissioner', 'Week off'],
];
