import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/zelt', 'secretary', 'Select a Cluster'],
  ['/zelt', 'secretary', 'Household ID: HH5010005', { taps: ['Select Cluster: Select', 'Temple Side'] }],
  [
    '/zelt',
    'secretary',
    'ZELT Tag Number',
    { taps: ['Select Cluster: Select', 'Temple Side', 'Household ID: HH5010005'] },
  ],
];
