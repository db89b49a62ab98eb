import type { Screen } from '../screen.ts';

const WATER_SUPPLY_ADDRESS = '/water-service';

export const screens: Screen[] = [
  [WATER_SUPPLY_ADDRESS, 'engineer', 'River Side Plant'],
  [WATER_SUPPLY_ADDRESS, 'engineer', 'Connected to: Hill Plant', { taps: ['OHTs'] }],
  [WATER_SUPPLY_ADDRESS, 'engineer', 'House #4-12', { taps: ['Terminals'] }],
  [`${WATER_SUPPLY_ADDRESS}/filtration-plants`, 'engineer', 'Hill Plant'],
  [`${WATER_SUPPLY_ADDRESS}/filtration-plants/new`, 'engineer', 'Capacity'],
  [`${WATER_SUPPLY_ADDRESS}/filtration-plants/edit/1001`, 'engineer', '1200 KL'],
  [
    `${WATER_SUPPLY_ADDRESS}/filtration-plants/edit/1002`,
    'engineer',
    'Use the + button above',
    { taps: ['Water Quality'] },
  ],
  [`${WATER_SUPPLY_ADDRESS}/overhead-tanks`, 'engineer', 'Hill Tank'],
  [`${WATER_SUPPLY_ADDRESS}/overhead-tanks/new`, 'engineer', 'Filtration plant'],
  [`${WATER_SUPPLY_ADDRESS}/overhead-tanks/edit/1001`, 'engineer', 'Attention', { taps: ['Water Quality'] }],
  [`${WATER_SUPPLY_ADDRESS}/overhead-tanks/edit/1001`, 'engineer', 'Change Image', { taps: ['Edit'] }],
  [`${WATER_SUPPLY_ADDRESS}/consumer-terminals`, 'engineer', 'House #4-13'],
  [`${WATER_SUPPLY_ADDRESS}/consumer-terminals/new`, 'engineer', 'House number'],
  [`${WATER_SUPPLY_ADDRESS}/consumer-terminals/edit/1001`, 'engineer', 'Connected to OHT'],
  [`${WATER_SUPPLY_ADDRESS}/water-quality-test/new/tank/1001`, 'engineer', 'Hill Tank'],
  [`${WATER_SUPPLY_ADDRESS}/water-quality-test/edit/1002`, 'engineer', 'Hill Tank'],
  [`${WATER_SUPPLY_ADDRESS}/water-quality-test/list/tank/1001`, 'engineer', 'Smells of iron'],
];
