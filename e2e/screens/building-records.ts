import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/tavrol', 'secretary', 'Anita Joseph'],
  ['/app/tabs/tavrol/details', 'secretary', 'Choose a record from the list.'],
  [
    '/app/tabs/tavrol/details',
    'secretary',
    'Padma R.',
    { record: { rcrd_id: 7101, ownr_nm: 'Padma R.', sts_nm: 'Open' } },
  ],
];
