import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/assesmentsmapping', 'engineer', 'Owner Name:Imran S.'],
  ['/assesmentsmapping', 'engineer', 'Ring Road', { taps: ['1-Assesment number:1050101000'] }],
  ['/roadgatemapping', 'engineer', 'Total Gates:3'],
  ['/roadgatemapping', 'engineer', 'Remove Gate', { taps: ['4- Lake Road'] }],
  [
    '/roadgatemapping',
    'engineer',
    'Primary',
    { taps: ['4- Lake Road', '1. Gate Name (Assesments mapped): Gate-1 (4)'] },
  ],
];
