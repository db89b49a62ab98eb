import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/monuments', 'secretary', 'River Museum'],
  ['/monuments', 'secretary', '(NOT UPDATED)', { taps: ['River Museum'] }],
];
