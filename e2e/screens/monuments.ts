import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/monuments', 'secretary', 'River Museum'],
  ['/monuments', 'secretary', '1.8', { taps: ['River Museum'] }],
];
