import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/assessments', 'secretary', '108704001'],
  ['/assessments/details/1001', 'secretary', '108704001'],
  ['/assessments/details/1001', 'secretary', 'Location Details', { taps: ['Location'] }],
  ['/assessments/details/1001', 'secretary', 'Sita Devi', { taps: ['Owners'] }],
  ['/assessments/new', 'secretary', 'Usage Type'],
  ['/assessments/edit/1001', 'secretary', 'No changes detected'],
  ['/assessments/apartments', 'secretary', 'Green Park Towers'],
  ['/assessments/apartments', 'secretary', 'Property Name', { taps: ['Add New Apartment'] }],
  [
    '/assessments/apartments',
    'secretary',
    'Search by assessment number or address',
    { taps: ['Lake View Houses', 'Link Existing Assessments'] },
  ],
  ['/assessments/apartments/1001/assessments', 'secretary', '108704101'],
];
