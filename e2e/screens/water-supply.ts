import type { Screen } from '../screen.ts';

const WATER = '/water-service';

export const screens: Screen[] = [
  [WATER, 'engineer', 'River Side Plant'],
  [WATER, 'engineer', 'Connected to: Hill Plant', { taps: ['OHTs'] }],
  [WATER, 'engineer', 'House #4-12', { taps: ['Terminals'] }],
  [`${WATER}/filtration-plants`, 'engineer', 'Hill Plant'],
  [`${WATER}/filtration-plants/new`, 'engineer', 'Capacity'],
  [`${WATER}/filtration-plants/edit/1001`, 'engineer', '1200 KL'],
  [`${WATER}/filtration-plants/edit/1002`, 'engineer', 'Use the + button above', { taps: ['Water Quality'] }],
  [`${WATER}/overhead-tanks`, 'engineer', 'Hill Tank'],
  [`${WATER}/overhead-tanks/new`, 'engineer', 'Filtration plant'],
  [`${WATER}/overhead-tanks/edit/1001`, 'engineer', 'Attention', { taps: ['Water Quality'] }],
  [`${WATER}/overhead-tanks/edit/1001`, 'engineer', 'Change Image', { taps: ['Edit'] }],
  [`${WATER}/consumer-terminals`, 'engineer', 'House #4-13'],
  [`${WATER}/consumer-terminals/new`, 'engineer', 'House number'],
  [`${WATER}/consumer-terminals/edit/1001`, 'engineer', 'Connected to OHT'],
  [`${WATER}/water-quality-test/new/tank/1001`, 'engineer', 'Hill Tank'],
  [`${WATER}/water-quality-test/edit/1002`, 'engineer', 'Hill Tank'],
  [`${WATER}/water-quality-test/list/tank/1001`, 'engineer', 'Smells of iron'],
];
