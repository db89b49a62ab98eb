import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/map/current-location-fetching', 'secretary', 'Nandipura'],
  ['/map', 'secretary', 'The location is not known'],
];
