import { Routes } from '@angular/router';
import { PLACE_ROUTES } from '@app/pages/daily-work/places/places.routes';
import { PLANT_ROUTES } from '@app/pages/daily-work/plants/plants.routes';
import { RUN_ROUTES } from '@app/pages/daily-work/runs/runs.routes';
import type { TicketTopic } from '@app/town/tickets/tickets.records';

declare module '@app/providers/screens/screens' {
  interface RecordTypeByScreen {
    '/app/tabs/tickets/Location-Monitoring/Construction': TicketTopic;
  }
}

/** Daily sanitation work: tasks, plant readings, places of work. */
export const routes: Routes = [
  ...RUN_ROUTES,
  ...PLANT_ROUTES,
  ...PLACE_ROUTES,
  {
    path: 'Construction',
    loadComponent: () => import('@app/pages/daily-work/construction/construction.component'),
  },
];
