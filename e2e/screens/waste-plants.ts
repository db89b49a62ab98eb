import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/wastemanagment/selectplant', 'plant', 'Not available yet'],
  ['/wastemanagment/state-home', 'state', 'Not available yet'],
];
