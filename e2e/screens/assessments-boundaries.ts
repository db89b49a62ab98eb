import type { Screen } from '../screen.ts';

const BOUNDARY_ADDRESS = '/assessments/boundary-drawing';

export const screens: Screen[] = [
  [BOUNDARY_ADDRESS, 'secretary', 'Choose a property from the list.'],
  [`${BOUNDARY_ADDRESS}?apartmentId=1050&lat=16.506&lng=80.6282`, 'secretary', 'Total Perimeter'],
];
