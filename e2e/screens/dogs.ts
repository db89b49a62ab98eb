import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/dog-birth-control', 'commissioner', 'Total Number of Dogs: 1'],
  ['/dog-birth-control', 'secretary', 'Godavari Animal Care', { taps: ['Captured'] }],
  ['/dog-birth-control/add-dogs', 'secretary', 'Map View'],
  ['/dog-birth-control/abc-dtls', 'state', 'ULB-wise ABC'],
  ['/dog-birth-control/abc-dtls', 'commissioner', 'Sachivalayam'],
  ['/dog-birth-control/dbc-smry', 'secretary', 'Choose a dog from the list.'],
  ['/dog-birth-control/dbc-smry', 'secretary', 'Captured on', { record: { dogId: 702 } }],
  [
    '/dog-birth-control/dbc-smry',
    'secretary',
    'Captured Location',
    { record: { dogId: 703 }, taps: ['Map'] },
  ],
];
