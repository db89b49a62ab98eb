import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/profile', 'secretary', 'secretary@nandipura.example'],
  ['/app/tabs/profile', 'secretary', 'Email', { taps: ['Edit Profile'] }],
];
