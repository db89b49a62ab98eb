import { Routes } from '@angular/router';

const createMapRoutes = (features: string): Routes =>
  features
    .split(' ')
    .map((feature) => ({ path: `${feature}/map`, loadComponent: () => import('./demo-map.component') }));

/** Adds a sample map below each of these addresses, such as `/parks/map`. */
export const demoMapRoutes = createMapRoutes(
  'grievance assessments kostelvimrodi BlackSpotMonitoring bulkwaste dustbin strom-water-drains ' +
    'green-coverage parks public-wells water-bodies dog-birth-control',
);
export const demoMapRoutesInTabs = createMapRoutes(
  'tickets/Location-Monitoring grievances commisioners/field/visit services/details kavelo-canteen',
);
