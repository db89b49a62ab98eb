import type { Screen } from '../screen.ts';

const BOUNDARY = '/assessments/boundary-drawing';

export const screens: Screen[] = [
  [BOUNDARY, 'secretary', 'Choose a property from the list.'],
  [`${BOUNDARY}?apartmentId=1050&lat=16.506&lng=80.6282`, 'secretary', 'Total Perimeter'],
];
