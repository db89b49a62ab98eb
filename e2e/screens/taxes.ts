import type { Screen } from '../screen.ts';

const TAXES = '/app/tabs/tax';

export const screens: Screen[] = [
  [`${TAXES}/svm`, 'secretary', 'Gandhi Nagar-1 · Property Tax'],
  [`${TAXES}/svm?id=502`, 'commissioner', 'Private Property'],
  [`${TAXES}/ulb`, 'commissioner', 'Gandhi Nagar-1'],
  [`${TAXES}/ulb`, 'commissioner', 'Arrear Demand vs Arrear Collection', { taps: ['View Dashboard'] }],
  [`${TAXES}/state`, 'state', 'Nandipura'],
];
