import { Routes } from '@angular/router';

const below = (features: string): Routes =>
  features.split(' ').map((feature) => ({
    path: `${feature}/map`,
    loadComponent: () => import('./demo-map.component').then((m) => m.DemoMapComponent),
  }));

/** A map of samples stands below the addresses of these features. */
export const demoMaps = below(
  'grievance assessments kostelvimrodi BlackSpotMonitoring bulkwaste dustbin strom-water-drains ' +
    'green-coverage parks public-wells water-bodies dog-birth-control',
);
export const demoMapsInTabs = below(
  'tickets/Location-Monitoring grievances commisioners/field/visit services/details kavelo-canteen',
);
