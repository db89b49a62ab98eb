import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/vehicles', 'secretary', 'Tipper TP-14'],
  ['/app/tabs/vehicles', 'secretary', 'Close', { taps: ['View On Map'] }],
  ['/app/tabs/vehicles/vehicleDetails', 'secretary', 'Auto AT-07'],
];
