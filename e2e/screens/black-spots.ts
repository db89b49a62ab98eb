import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/BlackSpotMonitoring', 'secretary', 'Master Blackspots'],
  ['/BlackSpotMonitoring', 'secretary', 'Select Category', { taps: ['Filter'] }],
  ['/BlackSpotMonitoring', 'secretary', 'Map View', { taps: ['Map'] }],
  ['/BlackSpotMonitoring', 'secretary', 'Not Cleaned', { taps: ['Inspect'] }],
  ['/BlackSpotMonitoring/bsms-map', 'secretary', 'Choose a black spot from the list.'],
  [
    '/BlackSpotMonitoring/bsms-map',
    'secretary',
    'Distance:',
    { record: { lat: 16.506, lng: 80.628, rds_ct: 30 } },
  ],
];
