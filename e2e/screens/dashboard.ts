import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/tickets', 'commissioner', 'Secretary Attendance'],
  ['/app/tabs/tickets', 'secretary', 'Volunteers attendance'],
  ['/app/tabs/tickets/department', 'commissioner', 'Volunteers attendance'],
];
