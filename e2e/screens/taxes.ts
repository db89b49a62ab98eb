import type { Screen } from '../screen.ts';

const TAXES_ADDRESS = '/app/tabs/tax';

export const screens: Screen[] = [
  [`${TAXES_ADDRESS}/svm`, 'secretary', 'Gandhi Nagar-1 · Property Tax'],
  [`${TAXES_ADDRESS}/svm?id=502`, 'commissioner', 'Private Property'],
  [`${TAXES_ADDRESS}/ulb`, 'commissioner', 'Gandhi Nagar-1'],
  [
    `${TAXES_ADDRESS}/ulb`,
    'commissioner',
    'Arrear Demand vs Arrear Collection',
    { taps: ['View Dashboard'] },
  ],
  [`${TAXES_ADDRESS}/state`, 'state', 'Nandipura'],
];
