import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/BlackSpotMonitoring', 'secretary', 'Master Blackspots'],
  ['/BlackSpotMonitoring', 'secretary', 'Select Category', { taps: ['Filter'] }],
  ['/BlackSpotMonitoring', 'secretary', 'Map View', { taps: ['Map'] }],
  ['/BlackSpotMonitoring', 'secretary', 'Not Cleaned', { taps: ['Pending', 'Inspect'] }],
  ['/BlackSpotMonitoring/bsms-dtls', 'state', 'ULB wise BSMS'],
  ['/BlackSpotMonitoring/bsms-dtls', 'state', 'Sachivalayam wise BSMS', { taps: ['Nandipura'] }],
  ['/BlackSpotMonitoring/bsms-dtls', 'commissioner', 'Lake View-3'],
  ['/BlackSpotMonitoring/add', 'secretary', 'Upload Master Images'],
  ['/BlackSpotMonitoring/add', 'commissioner', 'Choose one first'],
  ['/BlackSpotMonitoring/add', 'secretary', 'Update', { record: { blck_spt_id: 3303 } }],
  ['/BlackSpotMonitoring/bsms-smry', 'secretary', 'Choose a black spot from the list.'],
  [
    '/BlackSpotMonitoring/bsms-smry',
    'secretary',
    'Completed',
    {
      record: { blck_spt_id: 3303, lat: 16.5044, lng: 80.6266, svm_id: 501 },
      taps: ['Show Blackspot Monitoring History'],
    },
  ],
  ['/BlackSpotMonitoring/bsms-map', 'secretary', 'Choose a black spot from the list.'],
  ['/BlackSpotMonitoring/bsms-map', 'secretary', 'is not on record', { record: { lat: null, lng: null } }],
  [
    '/BlackSpotMonitoring/bsms-map',
    'secretary',
    'Distance:',
    { record: { lat: 16.506, lng: 80.628, rds_ct: 30 } },
  ],
];
