import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/alerts', 'secretary', '#GRV1204531'],
  ['/app/tabs/alerts', 'secretary', 'For Next 7 Days', { taps: ['Filter'] }],
  ['/app/tabs/alerts/session/1', 'secretary', 'Kiran Rao'],
];
