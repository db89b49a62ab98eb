import type { Screen } from '../screen.ts';

const TAX = '/app/tabs/tax';

export const screens: Screen[] = [
  [`${TAX}/svm`, 'secretary', 'Gandhi Nagar-1 · Property Tax'],
  [`${TAX}/svm?id=502`, 'commissioner', 'Private Property'],
  [`${TAX}/ulb`, 'commissioner', 'Gandhi Nagar-1'],
  [`${TAX}/ulb`, 'commissioner', 'Arrear Demand vs Arrear Collection', { taps: ['View Dashboard'] }],
  [`${TAX}/state`, 'state', 'Nandipura'],
];
